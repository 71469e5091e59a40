/*
 * Chooses by the names given what to prove, and returns 0 only if nothing fails. The name of a
 * world with a PlayMap checks its courses, names that are all clips check those clips, and other
 * names are taken as songs; without names, the lessons, all clips and all wanted songs are
 * checked. Each song is arranged and built, then Faults reads the files back from the folder and
 * gathers what ScoreCheck, TrackCheck and JudgeCheck find.
 */
using Vesk.App.Notation;
using Vesk.Hearing;
using Vesk.Server;

namespace Vesk.Songs;

/// <summary>Builds songs and proves their files with the app's own readers and the engine's judge.</summary>
public static class CheckCommand
{
    const int FaultsShown = 4;

    public static int Run(Workspace workspace, string[] names)
    {
        // A world comes before a clip or song of the same name. A world without a PlayMap falls
        // through, and its name is then looked for among the clips and songs.
        if (names is [var instrument] && workspace.ReadWorlds().Find(instrument) is { PlayMap: not null } world)
            return CheckCourses(workspace, world);
        var synth = new Synth();
        var clips = ClipCheck.In(workspace).ToList();
        var named = clips.FindAll(clip => names.Contains(clip.Name));
        // Clips and songs can't be mixed: if one name is not a clip, the whole list is treated as
        // songs.
        if (names is [_, ..] && named.Count == names.Length)
            return CheckClips(workspace, synth, named) == 0 ? 0 : 1;
        var lessonFaults = names is [] ? LessonCheck.Faults(workspace).ToList() : [];
        lessonFaults.ForEach(Console.Error.WriteLine);
        var clipFaults = names is [] ? CheckClips(workspace, synth, clips) : 0;
        var songs = BuildCommand.Choose(workspace, names);
        var builder = new SongBuilder(workspace, synth);
        var sources = new SongSources(workspace);
        // Throwing is how a job tells the queue that it failed. BuildCommand puts the place and
        // name of the song before the message, which holds the first four faults at most.
        var failures = BuildCommand.ForEach(songs, name =>
        {
            if (Faults(sources.Arrange(name), builder.Build(name)) is [_, ..] faults)
                throw new ContentException(string.Join("; ", faults.Take(FaultsShown)));
        });
        Console.WriteLine($"songs: {songs.Count - failures} passed, {failures} failed");
        return failures + clipFaults + lessonFaults.Count == 0 ? 0 : 1;
    }

    /// <returns>How many have a fault.</returns>
    static int CheckClips(Workspace workspace, Synth synth, List<WantedVideo> clips)
    {
        // One instance serves jobs that run at the same time, so it must not keep state that
        // belongs to a single clip.
        var check = new ClipCheck(workspace, synth);
        var failures = new JobQueue(clips.Select(clip => new Job(_ =>
        {
            if (check.Fault(clip) is { } fault)
                throw new ContentException($"{clip.Name}: {fault}");
        }))).Run(Environment.ProcessorCount);
        Console.WriteLine($"clips: {clips.Count - failures} passed, {failures} failed");
        return failures;
    }

    static int CheckCourses(Workspace workspace, World world)
    {
        List<Problem> faults = [.. CourseCheck.Faults(new SongSources(workspace), world), .. LessonCheck.UnknownParts(workspace, world)];
        faults.ForEach(Console.WriteLine);
        Console.WriteLine($"{world.Instrument}: {faults.Count} faults in what its lessons need");
        return faults.Count == 0 ? 0 : 1;
    }

    public static List<string> Faults(Song song, string folder)
    {
        try
        {
            var text = File.ReadAllText(Path.Combine(folder, SongBuilder.ScoreFile));
            var score = new MusicXML(text, song.Strings?.IsUkulele ?? false);
            // The lyric file is read only for a tune with lyrics, so that its absence is no fault
            // for the others.
            var lyric = song.Tune.Lyrics.Count > 0 ? File.ReadAllText(Path.Combine(folder, SongBuilder.LyricFile)) : "";
            var track = SoundFile.Read(Path.Combine(folder, SongBuilder.TrackFile));
            // An instrument whose name is not a Timbre, in whatever case, is judged as a piano.
            var timbre = Enum.TryParse<Timbre>(song.Name.Instrument, ignoreCase: true, out var strings) ? strings : Timbre.Piano;

            // A trainer's track is the very thing to be played, and is heard before the learner's turn.
            var isDemonstration = BandStyle.All[song.Arrangement.Band].Demonstrates;
            // For a demonstration the judge gets silence of the same length, so that the melody in
            // the track isn't held against it. TrackCheck still gets the real track, which the
            // copy leaves unchanged.
            var leaking = isDemonstration ? track with { Samples = new float[track.Samples.Length] } : track;
            return
            [
                .. ScoreCheck.Faults(song, score),
                .. ScoreCheck.LyricFaults(song.Tune, lyric),
                .. TrackCheck.Faults(track, score.LengthSeconds),
                .. JudgeCheck.Faults(score, timbre, leaking),
            ];
        }
        catch (Exception error) when (error is FormatException or SoundFileException or IOException)
        {
            // A file that is missing or can't be read becomes a fault of this song. The lazy
            // checks are enumerated inside the try, so such exceptions from them end here too;
            // other kinds go on to the caller.
            return [error.Message];
        }
    }
}
