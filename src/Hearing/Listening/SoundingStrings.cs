using System.Numerics;

namespace Vesk.Hearing;

/// <summary>Which strings of a chord sound the notes that they should; it may be strummed or picked string by string.</summary>
sealed class SoundingStrings
{
    const int Step = 2;
    const int StepsBetweenChecks = 4;

    // The chord's nets need more time to hear than the judge's, which tell when to ask them.
    const int StepsLater = 12;
    const ulong StepsInView = (1UL << ChordView.FramesBack / Step + 1) - 1;

    // One bit for each step in which a string may have been struck that is in view, though its first moment no longer is.
    const ulong StepsOfStrum = (1UL << 24) - 1;
    const float LeastNovelty = 0.03f;
    const float LeastStruck = 1;
    const int AnswersKept = 4;
    const float LeastOdds = -1;

    // Log-odds from which on a picked string sounds whose beginning was missed.
    const float SureOdds = 1;

    readonly ChordNets nets = ChordNets.Trained;
    readonly ChordView view;
    readonly ExpectedNote[] expected;
    readonly RingingNote[] notes;
    readonly long[] strings;

    // Of each note, one bit for each step at which it was struck, the last one first.
    readonly ulong[] strikes;
    readonly float[] description;
    readonly float[][] answers;
    long frame = -1;
    int asked;
    bool isStrum;

    /// <param name="pitches">Of each string; -1 stands for a muted one.</param>
    public SoundingStrings(IReadOnlyList<int> pitches, Spectra spectra)
    {
        int[] chord = [.. pitches.Where(midi => midi is > 0 and <= Pitch.HighestMidi).Distinct()];
        view = new ChordView(spectra, chord);
        notes = [.. chord.Select(midi => new RingingNote(midi, chord))];
        strings = [.. chord.Select(midi => pitches.Index().Where(one => one.Item == midi).Sum(one => 1L << one.Index))];
        expected = [.. chord.Select(_ => new ExpectedNote())];
        for (var i = 0; i < chord.Length; i++)
            expected[i].Expect(chord[i], chord, AreAlike(strings[i]) ? Slips.Usual : default);
        strikes = new ulong[chord.Length];
        description = new float[chord.Length * ChordView.Length];
        answers = [.. Enumerable.Range(0, AnswersKept).Select(_ => new float[chord.Length])];
    }

    /// <summary>Bit i stands for string i.</summary>
    public long Sounding { get; private set; }

    public void Listen(Ear ear)
    {
        if (frame < 0)
            frame = ear.Listener.Count / Listener.Hop;
        for (; ear.Spectra.Cover(frame, careful: true); frame += Step)
        {
            ear.Tuning.Learn(frame, expected);

            // The nets know strings that are a little off. Only an instrument that surely is as a whole is heard by its own tuning.
            if (ear.Tuning.Mistuning is Mistuning.None or Mistuning.Uneven)
                ear.Spectra.Tuning = 1;
            var isNew = ear.Spectra.Brief.Novelty(frame) > LeastNovelty;
            for (var i = 0; i < notes.Length; i++)
            {
                var isStruck = isNew && ear.Struck(frame, notes[i].Target, careful: true) > LeastStruck;
                strikes[i] = strikes[i] << 1 | (isStruck ? 1UL : 0);
            }
            if (frame / Step % StepsBetweenChecks == 0)
                Check(ear);
        }
    }

    bool IsStruck(int note) => (strikes[note] >> StepsLater & StepsInView) != 0;

    static bool AreAlike(long strings) => !BitOperations.IsPow2(strings);

    void Check(Ear ear)
    {
        var struck = 0;
        for (var i = 0; i < notes.Length; i++)
            struck += IsStruck(i) ? 1 : 0;
        isStrum = 2 * struck > notes.Length || isStrum && struck > 0;
        if (struck > 0)
            Ask(ear, frame - StepsLater * Step);
        else
            asked = 0;
        Sounding = 0;
        for (var i = 0; i < notes.Length; i++)
        {
            notes[i].Listen(ear.Spectra, frame);
            Sounding |= notes[i].Sounds ? strings[i] : 0;
        }
    }

    /// <summary>
    /// Asks again as long as a strum is in view, and goes by the mean of the last answers. While strings are picked one by one, the
    /// nets no longer hear well what was struck long before, so that rings on, and hardly anything begins that wasn't just struck.
    /// </summary>
    void Ask(Ear ear, long at)
    {
        view.Describe(at, description);
        nets.Answer(description, answers[asked++ % AnswersKept]);
        var hasSlipped = isStrum && HasSlipped(ear, at);
        for (var i = 0; i < notes.Length; i++)
        {
            var sum = 0f;
            var count = Math.Min(asked, AnswersKept);
            foreach (var answer in answers.AsSpan(..count))
                sum += answer[i];
            var least = isStrum || notes[i].Sounds || IsStruck(i) ? LeastOdds : SureOdds;
            if (sum > least * count && !(hasSlipped && AreAlike(strings[i])))
                notes[i].Strike(at);
            else if (isStrum)
                notes[i].Stop();
        }
    }

    /// <summary>Whether one of two strings with the same note has missed it. The nets hear that note from the other.</summary>
    bool HasSlipped(Ear ear, long at)
    {
        var first = at;
        var last = 0L;
        var alike = false;
        for (var i = 0; i < strikes.Length; i++)
        {
            alike |= AreAlike(strings[i]);
            var steps = strikes[i] >> StepsLater & StepsOfStrum;
            if (steps != 0)
            {
                var begun = at - Step * BitOperations.Log2(steps);
                first = Math.Min(first, begun);
                last = Math.Max(last, begun);
            }
        }
        return alike && ear.HasSlipped(first, last, expected);
    }
}
