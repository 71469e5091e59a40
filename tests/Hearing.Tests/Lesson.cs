namespace Vesk.Hearing.Tests;

/// <summary>A stepped room with an open song, run frame by frame as the app would, and all that it reported.</summary>
sealed class Lesson
{
    public const double Frame = 1 / 60.0;

    public Lesson(Track? track = null)
    {
        Engine.Open(track ?? Track.Silent(30));
        Engine.Judged += Verdicts.Add;
        Engine.Ended += () => Ends++;
        Room.Sounded += samples => Output.AddRange(samples);
    }

    public SteppedRoom Room { get; } = new();

    public MusicEngine Engine => Room.Engine;

    public List<Verdict> Verdicts { get; } = [];

    public List<float> Output { get; } = [];

    public int Ends { get; private set; }

    public static Sound Tone(double hertz, double seconds, int rate = Sound.DeviceRate)
    {
        var samples = Enumerable.Range(0, (int)(seconds * rate)).Select(i => 0.3f * (float)Math.Sin(Math.Tau * hertz * i / rate));
        return new Sound([.. samples], 1, rate);
    }

    /// <summary>The seconds at which something begins after at least a tenth of a second of quiet.</summary>
    public static List<double> Onsets(IEnumerable<float> samples, float threshold = 0.05f)
    {
        var onsets = new List<double>();
        var lastLoud = double.MinValue;
        foreach (var time in samples.Index().Where(one => Math.Abs(one.Item) > threshold).Select(one => one.Index / 48000.0))
        {
            if (time > lastLoud + 0.1)
                onsets.Add(time);
            lastLoud = time;
        }
        return onsets;
    }

    public void Run(double seconds)
    {
        for (var frame = 0; frame < Math.Round(seconds / Frame); frame++)
        {
            Room.Advance(Frame);
            Engine.Dispatch();
        }
    }

    /// <summary>Plays on, asking for each note when its window opens, in a ring of six slots.</summary>
    public void Judge(IReadOnlyList<ScoreNote> notes, bool sung = false, bool accompanied = false)
    {
        Engine.Listening = true;
        Engine.Play();
        foreach (var (index, note) in notes.Index())
        {
            while (Engine.Position < note.Time - 0.2 * Engine.Speed)
                Run(Frame);
            Engine.Expect(new NoteRequest(index % 6, note.Pitches)
            {
                Time = note.Time, Duration = note.Duration, Sung = sung, Accompanied = accompanied,
            });
        }
        Run(1.5);
    }
}
