using Vesk.App.Notation;
using Vesk.App.Practice;
using Vesk.Hearing;

namespace Vesk.Songs;

/// <summary>Lets the engine hear the clips: what a learner is shown must count in the songs after it.</summary>
public sealed class ClipCheck(Workspace workspace, Synth synth)
{
    const int FaultsShown = 4;

    /// <summary>What a clip plays only to show how it shouldn't be.</summary>
    static readonly Manner[] Mistakes = [Manner.Harsh, Manner.Buzz, Manner.Dies, Manner.Overbent, Manner.Air];

    readonly VideoBuilder videos = new(workspace, synth);
    readonly Soundtrack soundtrack = new(workspace, synth);

    /// <summary>The clips of the lessons that teach something to play.</summary>
    public static IEnumerable<WantedVideo> In(Workspace workspace) => workspace.ReadWorlds().All
        .SelectMany(world => world.Lessons).SelectMany(WantedVideos.Of).Distinct()
        .Where(clip => ClipTeaching.Of(clip).Length > 0)
        .Select((clip, rank) => new WantedVideo(clip.Clip, clip.Instrument.ToLowerInvariant(), rank));

    /// <summary>The notes of a clip that the engine doesn't hear in its sound.</summary>
    public string? Fault(WantedVideo clip)
    {
        var film = videos.Read(clip);
        var touches = film.Shots.SelectMany(shot => shot.Touches)
            .Where(touch => !Mistakes.Contains(touch.Manner) && touch.Cents == default).ToList();
        var verdicts = Offline.Judge([.. touches.Select(Ask)], soundtrack.Render(film), accompanied: film.Strings == null);
        var missed = touches.Zip(verdicts).Where(pair => !pair.Second.Matched).Select(pair => pair.First).ToList();
        return missed.Count == 0 ? null
            : $"{missed.Count} of its {touches.Count} notes are missed: "
                + string.Join(", ", missed.Take(FaultsShown).Select(touch => $"{touch.Time:0.00} s {touch.Marks}"));
    }

    /// <summary>Asks for a note as the roll does in a song.</summary>
    static ScoreNote Ask(Touch touch)
    {
        var note = new Note_Node
        {
            isArpeggiate = touch.Has(Marks.Roll),
            isChopped = touch.Has(Marks.Chop),
            isPercussive = touch.Has(Marks.Knock),
            isVibrato = touch.Has(Marks.Vibrato),
            isBend = touch.Has(Marks.Bend),
            bendAlter = touch.Has(Marks.FullBend) ? 2 : 1,
        };
        return new ScoreNote(touch.Time, [.. touch.Stops.Select(stop => stop.Pitch)], touch.Length)
        {
            Technique = Roll.GetSpecialTechs(note),
            Rolled = Roll.IsRolled(note),
        };
    }
}
