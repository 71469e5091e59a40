namespace Vesk.App.Tuner;

/// <summary>
/// Judges for scripts whether pitch readings hold one note steadily after an attack. The tuner has its verdicts from the engine.
/// </summary>
[Scriptable]
public sealed class MidiPitchHelper(float targetMidi)
{
    const float UnknownSalience = -1;
    const float AttackRatio = 2;
    const float Steady = 0.2f;

    public float targetMidi = targetMidi;
    public float targetSalienc = 5;
    public int minCounterSteps = 15;

    float lastmidiPitch;
    float lastSalience;
    bool trigger1;
    int matchCounter;

    public bool JudgeMatchStatus(float midiPitch, float salience)
    {
        trigger1 |= lastSalience != 0 && salience / lastSalience > AttackRatio;
        var holds = (salience == UnknownSalience || salience > targetSalienc) && Math.Abs(lastmidiPitch - midiPitch) < Steady;
        lastmidiPitch = midiPitch;
        lastSalience = salience;
        matchCounter = trigger1 && holds ? matchCounter + 1 : 0;
        if (matchCounter < minCounterSteps)
            return false;
        matchCounter = 0;
        trigger1 = false;
        return true;
    }
}
