namespace Vesk.Songs;

/// <summary>What a learner has met on the way through a course, in the terms of a <see cref="Syllabus"/>.</summary>
public sealed class Experience
{
    /// <summary>What clips, trainers and songs have taught. Notes of one, two and four beats are known from the start.</summary>
    public HashSet<string> Known { get; } =
        [Syllabus.Length(Ticks.Quarter), Syllabus.Length(Ticks.Half), Syllabus.Length(Ticks.Whole)];

    /// <summary>What songs have used.</summary>
    public HashSet<string> Played { get; } = [];

    /// <summary>The seconds between the quickest notes so far.</summary>
    public double ShortestStep { get; private set; } = double.PositiveInfinity;

    /// <summary>The tempo at which each tune was played last.</summary>
    public Dictionary<string, int> Tempos { get; } = [];

    public static double ShortestStepOf(Song song) =>
        song.Strokes.Zip(song.Strokes.Skip(1)).Min(pair => song.Tune.SecondsAt(pair.Second.Start - pair.First.Start));

    public bool IsNews(Song song, IEnumerable<string> terms) =>
        terms.Except(Played).Any() || ShortestStepOf(song) < ShortestStep;

    public void Add(Song song, IEnumerable<string> terms)
    {
        Known.UnionWith(terms);
        Played.UnionWith(terms);
        ShortestStep = Math.Min(ShortestStep, ShortestStepOf(song));
        Tempos[song.Name.Tune] = song.Tune.Tempo;
    }
}
