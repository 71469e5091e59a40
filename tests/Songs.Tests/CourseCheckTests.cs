/*
 * Tries the rules of the course check on tiny courses written as one line of text. Check turns
 * that line into the JSON of a world with a single course, saves it in a temporary folder and
 * loads it with the server's own reader, so the test goes the way of real courses. Songs and clips
 * still come from the checked-out project, so the names in the lines must exist there. The
 * messages of all faults are joined into one text, in which a test looks for the expected part.
 */
using Vesk.Server;

namespace Vesk.Songs.Tests;

public sealed class CourseCheckTests : IDisposable
{
    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("vesk-courses");

    public void Dispose() => folder.Delete(recursive: true);

    /// <summary>Trainers are written like Em+Am. A song may be followed by the clip that guides it, and its part.</summary>
    [Theory]
    [InlineData("guitar", "open-morning_notes after-rain_strum-s1", "nobody has taught s1, chord Am, chord Em, chord E, chord A")]
    [InlineData("guitar", "open-morning_notes chords E+A after-rain_strum-s1", "")]
    [InlineData("guitar", "open-morning_notes chords E+A after-rain_strum-s1_speed400", "a chord is held for only 0.71 s")]
    [InlineData("guitar", "open-morning_notes chords E+A+D", "too much at once: chord E, chord A, chord D")]
    [InlineData("guitar", "open-morning_notes/thumb", "no lesson has shown its guide thumb")]
    [InlineData("guitar", "open-morning_notes thumb open-morning_notes_speed140", "too hard: 112 beats a minute, last time 80")]
    [InlineData("guitar", "open-morning_notes open-morning_notes open-morning_notes", "")]
    [InlineData("guitar", "open-morning_notes open-morning_notes open-morning_notes open-morning_notes", "without anything new")]
    [InlineData("ukulele", "uke-morning_notes uke-open-rhythm_notes_speed80/beats", "")]
    [InlineData("ukulele", "uke-morning_notes uke-open-rhythm_notes_speed80/beats/eighths", "")]
    [InlineData("keyboard", "hello-keys beats keys-morning_notes/beats/eighths", "the clip beats has no part \"eighths\"")]
    [InlineData("keyboard", "hello-keys keys-morning_notes birthday_notes", "nobody has taught 3/4time")]
    [InlineData("keyboard", "hello-keys keys-morning_notes hot-buns_notes_up5", "")]
    public void A_lesson_needs_what_was_taught_before_and_not_too_much_more(string instrument, string lessons, string fault)
    {
        var faults = Check(instrument, lessons);
        // An empty expectation demands that there is no fault at all, while any other only has to
        // occur among the faults. The joined faults are the assertion's message, so a failure
        // shows what was found. For example, speed140 turns 80 beats a minute into 112, which is
        // too big a step.
        Assert.True(fault == "" ? faults == "" : faults.Contains(fault), faults);
    }

    string Check(string instrument, string lessons)
    {
        var world = new
        {
            instrument = $"{char.ToUpperInvariant(instrument[0])}{instrument[1..]}",
            grades = new[]
            {
                new
                {
                    degree = "Primary",
                    levels = new[] { new { firstCourse = 0 } },
                    courses = new[]
                    {
                        new
                        {
                            order = 0,
                            lessons = lessons.Split(' ').Select(Describe),
                            practice = new { songs = Array.Empty<string>() },
                        },
                    },
                },
            },
        };
        // The file is named after the instrument, and Find below asks for the world by that same
        // name.
        File.WriteAllText(Path.Combine(folder.FullName, $"{instrument}.json"), Json.Text(world));
        var workspace = Workspace.Locate();
        var made = Worlds.Load(folder.FullName).Find(instrument)!;
        // A part that a clip doesn't have is found by the lesson check and not by the course
        // check, so both are asked.
        return string.Join("; ", CourseCheck.Faults(new SongSources(workspace), made)
            .Concat(LessonCheck.UnknownParts(workspace, made)).Select(fault => fault.Message));

        // The order of the cases matters. A text with an underscore before any slash is a song:
        // uke-morning_notes/beats/eighths gets the guide beats with the part eighths, and without
        // a third piece the part is null. Otherwise a plus makes a chord trainer, so E+A has two
        // chords, and what is left, such as thumb, is a clip.
        object Describe(string lesson, int order) =>
            lesson.Split('/') is [var song, .. var guide] && song.Contains('_')
                ? new
                {
                    order,
                    song = $"{instrument}_{song}",
                    guides = guide.Take(1).Select(video => new { video, part = guide.ElementAtOrDefault(1) }),
                }
            : lesson.Contains('+') ? new { order, game = "chordTrainer", chords = lesson.Split('+') }
            : new { order, video = lesson };
    }
}
