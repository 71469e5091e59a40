using System.Globalization;
using Vesk.Hearing;

namespace Vesk.App.Device;

/// <summary>Note names with their octave, such as "C4" or "F#2", and their MIDI numbers and frequencies.</summary>
public sealed class NotePitchChart
{
    const int MidiCount = 128;

    // By semitone. The last spelling is the one that a number is given.
    static readonly string[][] Spellings =
        [["C"], ["C#", "Db"], ["D"], ["D#", "Eb"], ["E"], ["F"], ["F#", "Gb"], ["G"], ["G#", "Ab"], ["A"], ["A#", "Bb"], ["B"]];

    static readonly (string Written, string Read, int Octaves)[] Respellings =
        [("Cb", "B", -1), ("E#", "F", 0), ("Fb", "E", 0), ("B#", "C", 1)];

    readonly Dictionary<string, MidiFreq> name2MidiFreq = [];
    readonly Dictionary<int, string> midi2Name = [];

    NotePitchChart()
    {
        for (var midi = 0; midi < MidiCount; midi++)
        {
            foreach (var spelling in Spellings[midi % 12])
                name2MidiFreq[midi2Name[midi] = NameOf(spelling, midi / 12 - 1)] = new MidiFreq(midi, (float)Pitch.ToHertz(midi));
        }
    }

    public readonly record struct MidiFreq(int midiNote, float frequency);

    public static NotePitchChart Instance { get; } = new();

    /// <exception cref="KeyNotFoundException">There is no such note.</exception>
    public int GetMidiFromName(string name) => name2MidiFreq[Respell(name)].midiNote;

    /// <exception cref="KeyNotFoundException">There is no such note, or it is spelled Cb, E#, Fb or B#.</exception>
    public float GetFrequencyFromName(string name) => name2MidiFreq[name].frequency;

    public string? GetNameFromMidi(int midiNote) => midi2Name.GetValueOrDefault(midiNote);

    public void PrintChart()
    {
        foreach (var (name, (midi, frequency)) in name2MidiFreq)
            AppLog.Info($"{midi}: {name} {frequency}");
    }

    static string NameOf(string spelling, int octave) => spelling + octave.ToString(CultureInfo.InvariantCulture);

    static string Respell(string name)
    {
        foreach (var (written, read, octaves) in Respellings)
        {
            if (name.StartsWith(written, StringComparison.Ordinal)
                && int.TryParse(name[written.Length..], CultureInfo.InvariantCulture, out var octave))
            {
                return NameOf(read, octave + octaves);
            }
        }
        return name;
    }
}
