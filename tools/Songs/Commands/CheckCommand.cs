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
        if (names is [var instrument] && workspace.ReadWorlds().Find(instrument) is { PlayMap: not null } world)
            return CheckCourses(workspace, world);
        var lessonFaults = names is [] ? LessonCheck.Faults(workspace).ToList() : [];
        lessonFaults.ForEach(Console.Error.WriteLine);
        var songs = BuildCommand.Choose(workspace, names);
        var builder = new SongBuilder(workspace, new Synth());
        var sources = new SongSources(workspace);
        var failures = BuildCommand.ForEach(songs, name =>
        {
            if (Faults(sources.Arrange(name), builder.Build(name)) is [_, ..] faults)
                throw new ContentException(string.Join("; ", faults.Take(FaultsShown)));
        });
        Console.WriteLine($"songs: {songs.Count - failures} passed, {failures} failed");
        return failures + lessonFaults.Count == 0 ? 0 : 1;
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
            var lyric = song.Tune.Lyrics.Count > 0 ? File.ReadAllText(Path.Combine(folder, SongBuilder.LyricFile)) : "";
            var track = SoundFile.Read(Path.Combine(folder, SongBuilder.TrackFile));
            var timbre = Enum.TryParse<Timbre>(song.Name.Instrument, ignoreCase: true, out var strings) ? strings : Timbre.Piano;

            // A trainer's track is the very thing to be played, and is heard before the learner's turn.
            var isDemonstration = BandStyle.All[song.Arrangement.Band].Demonstrates;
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
            return [error.Message];
        }
    }
}
