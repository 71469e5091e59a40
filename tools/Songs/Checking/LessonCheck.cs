/*
 * Gathers the faults in the worlds' lessons as lines of text. Faults reads the worlds once, then
 * joins two checks for each string instrument (the notes early in a first song, the chord names of
 * the trainers) with three for guitar, ukulele and keyboard: CourseCheck, EmptyPromises and
 * UnknownParts. The queries are lazy, so songs are arranged and films read only while the caller
 * enumerates, and their exceptions surface there. CheckCommand also calls UnknownParts by itself
 * for a single world.
 */
using Vesk.Server;

namespace Vesk.Songs;

/// <summary>Proves what the app expects of the music in the lessons of guitar and ukulele.</summary>
public static class LessonCheck
{
    /// <summary>Notes for which the guide of a first song has a hint, and the percent of the song that may hold them.</summary>
    const int GuidedNotes = 6;
    const int GuidedPercent = 14;

    /// <summary>Those whose courses pass the <see cref="CourseCheck"/>, and must go on passing it.</summary>
    static readonly string[] InstrumentsInOrder = [World.Guitar, World.Ukulele, World.Keyboard];

    public static IEnumerable<string> Faults(Workspace workspace)
    {
        var worlds = workspace.ReadWorlds();
        var sources = new SongSources(workspace);
        var problems =
            from strings in StringInstrument.All
            from grade in worlds.Find(strings.Name)?.Grades ?? []
            from problem in LateStart(sources, grade.StudyMap).Concat(UnknownChords(sources, strings, grade.StudyMap))
            select problem;
        // A string instrument without a world adds nothing to the query above, but the three
        // worlds named here are taken to exist.
        return problems
            .Concat(InstrumentsInOrder.SelectMany(name => CourseCheck.Faults(sources, worlds.Find(name)!)))
            .Concat(InstrumentsInOrder.SelectMany(name => EmptyPromises(workspace, worlds.Find(name)!)))
            .Concat(InstrumentsInOrder.SelectMany(name => UnknownParts(workspace, worlds.Find(name)!)))
            .Select(problem => $"{problem}");
    }

    static IEnumerable<Problem> EmptyPromises(Workspace workspace, World world)
    {
        var syllabus = Syllabus.Of(world.Instrument);
        var videos = new VideoBuilder(workspace, new Synth());
        // The touches of all shots of a film are pooled before the comparison, so it doesn't
        // matter which shot plays a thing. Each clip gives at most one problem, which lists all
        // that is missing.
        return
            from lesson in world.Grades.SelectMany(grade => grade.StudyMap.Lessons)
            from clip in WantedVideos.Of(lesson)
            let film = videos.Read(new WantedVideo(clip.Clip, world.Instrument.ToLowerInvariant(), 0))
            let missing = syllabus.NotPlayed(ClipTeaching.Of(clip), film.Shots.SelectMany(shot => shot.Touches)).ToList()
            where missing.Count > 0
            select lesson.Place.Problem($"the clip {clip.Clip} is credited with {string.Join(", ", missing)}, but doesn't play it");
    }

    /// <summary>Songs that offer a sentence which their clip doesn't have on that instrument.</summary>
    public static IEnumerable<Problem> UnknownParts(Workspace workspace, World world)
    {
        var videos = new VideoBuilder(workspace, new Synth());
        return
            from song in world.Lessons.OfType<SongLesson>()
            from guide in song.Guides
            let film = videos.Read(new WantedVideo(guide.Whole.Clip, world.Instrument.ToLowerInvariant(), 0))
            where !film.Guides.Exists(mark => mark.Name == guide.Part)
            select song.Place.Problem($"the clip {guide.Whole.Clip} has no part \"{guide.Part}\"");
    }

    static IEnumerable<Problem> LateStart(SongSources sources, Map map)
    {
        // Matches only if the first course has a song as its second lesson; with any other shape
        // of map there is nothing to check.
        if (map.Courses is not [{ Lessons: [_, SongLesson first, ..] }, ..])
            yield break;
        var song = sources.Arrange(SongName.Parse(first.Song.Name));
        // For a tune with a Length of 1000, a stroke at 140 still counts (14000 <= 14000) and one
        // at 141 does not. A chord counts once, being one stroke.
        if (song.Strokes.Count(stroke => 100 * stroke.Start <= GuidedPercent * song.Tune.Length) < GuidedNotes)
            yield return first.Place.Problem($"a first song needs {GuidedNotes} notes in its first {GuidedPercent} %");
    }

    static IEnumerable<Problem> UnknownChords(SongSources sources, StringInstrument strings, Map map)
    {
        // Except compares by exact name and drops repeats, so a chord that one trainer lists twice
        // is reported once.
        var known = new ChordTables(sources.Chords(strings)).TrainerChords.Select(chord => chord.Name).ToList();
        return
            from trainer in map.Lessons.OfType<GameLesson>()
            from chord in trainer.Chords.Except(known)
            select trainer.Place.Problem($"the chord trainer has no shape for {chord}");
    }
}
