namespace Vesk.Hearing;

/// <summary>The one answer to a <see cref="NoteRequest"/>.</summary>
/// <param name="OnsetMs">Real milliseconds late, negative when early; 0 when not matched.</param>
/// <param name="Pitches">One entry for each pitch of the request, in its order.</param>
public readonly record struct Verdict(int Slot, bool Matched, float OnsetMs, PitchVerdicts Pitches);

public readonly record struct PitchVerdict(int Midi, bool Heard, float OnsetMs);
