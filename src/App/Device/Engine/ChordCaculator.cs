using Vesk.Hearing;

namespace Vesk.App.Device;

/// <summary>Smooths the readings of one chord, so that a string's count grows only while it keeps sounding.</summary>
public sealed class ChordCaculator
{
    const int Strings = 6;
    const int ReadingsBeforeHold = 2;
    const int FullCount = 20;
    const int Step = 2;

    readonly int[] result_count = new int[Strings];
    readonly int[] wrong_count = new int[Strings];
    readonly bool[] inloop = new bool[Strings];

    /// <summary>How many strings the last reading had.</summary>
    public int noteNum { get; private set; }

    public int[] ProcessChord(ChordReading reading) =>
        ProcessChord([.. Enumerable.Range(0, Strings).Select(i => reading[i] ? 1 : 0)], reading.Count);

    /// <param name="results">For each string, 0 when it was not heard.</param>
    /// <returns>The counts, in an array that the next reading changes.</returns>
    public int[] ProcessChord(int[] results, int noteNum)
    {
        this.noteNum = noteNum;
        for (var i = 0; i < Strings; i++)
        {
            if (inloop[i])
                CountHeld(i, results[i]);
            else
                CountFree(i, results[i]);
        }
        return result_count;
    }

    void CountFree(int i, int heard)
    {
        result_count[i] = heard == 0 ? 0 : result_count[i] + heard;
        if (result_count[i] > ReadingsBeforeHold)
        {
            inloop[i] = true;
            result_count[i] = 0;
        }
    }

    void CountHeld(int i, int heard)
    {
        if (heard != 0)
        {
            result_count[i] += result_count[i] <= FullCount ? Step * heard : 0;
            wrong_count[i] = 0;
        }
        else if (result_count[i] != 0)
        {
            result_count[i] -= Step;
        }
        else if (++wrong_count[i] > 1)
        {
            inloop[i] = false;
            wrong_count[i] = 0;
        }
    }
}
