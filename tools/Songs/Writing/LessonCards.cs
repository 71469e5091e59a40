using SkiaSharp;
using Vesk.Server;

namespace Vesk.Songs;

/// <summary>
/// Writes what the cards of the study courses show: how songs begin, the chords of trainers, a still of each clip.
/// </summary>
public sealed class LessonCards(Workspace workspace, Synth synth)
{
    const int MostBeats = 16;
    const int StillQuality = 85;

    static readonly SKRectI Diagram = new(0, 0, 392, 380);

    readonly SongSources sources = new(workspace);
    readonly VideoBuilder videos = new(workspace, synth);

    public List<Action> Jobs()
    {
        var worlds = workspace.ReadWorlds().All.Where(world => world.Instrument != World.Musicality).ToList();
        var lessons = worlds.SelectMany(world => world.Grades).SelectMany(grade => grade.StudyMap.Lessons).ToList();
        return
        [
            .. lessons.GroupBy(lesson => lesson.Instrument).Select(course => (Action)(() => WriteMusic(course))),
            .. lessons.OfType<VideoLesson>().Select(lesson => lesson.Video).DistinctBy(video => video.Id)
                .Select(video => (Action)(() => DrawStill(video))),
            .. from strings in StringInstrument.All
               from chord in new ChordTables(sources.Chords(strings)).TrainerChords
               select (Action)(() => DrawChord(strings, chord.Name, chord.Shape)),
        ];
    }

    /// <summary>The part of the learner's first beats that fits on a card, a chord as one note.</summary>
    static IEnumerable<object> Beginning(Song song)
    {
        var first = song.Strokes[0].Start;
        var beat = (double)song.Tune.Beat;
        var strokes = song.Strokes.TakeWhile(stroke => stroke.Start < first + MostBeats * beat).ToList();
        if (song.Name.IsAccompaniment)
        {
            var changes = strokes.Where((stroke, index) => index == 0 || stroke.Shape != strokes[index - 1].Shape).ToList();
            return changes.Zip(changes.Skip(1).Select(next => next.Start).Append(strokes[^1].End),
                (stroke, end) => Note(stroke, end - stroke.Start, 0, stroke.Shape!.Chord.Name));
        }
        return song.Strings != null ? strokes.SelectMany(OnStrings) : strokes.Select(OnStaff);

        IEnumerable<object> OnStrings(Stroke stroke) => stroke is { Shape: { } shape, Stops.Length: > 2 }
            ? [Note(stroke, stroke.Length, 0, shape.Chord.Name)]
            : stroke.Stops.Select(stop => Note(stroke, stroke.Length, stop.String, $"{stop.Fret}", stop.Finger));

        object OnStaff(Stroke stroke) =>
            Note(stroke, stroke.Length, Spelling.Of(stroke.Stops[^1].Pitch, song.Tune.Sharps).Step, "", stroke.Stops[^1].Finger);

        object Note(Stroke stroke, int length, int line, string text, int finger = 0) =>
            new { at = (stroke.Start - first) / beat, beats = length / beat, line, text, finger };
    }

    static byte[] Encode(Easel easel, SKRectI part, SKEncodedImageFormat format)
    {
        using var frame = SKImage.FromBitmap(easel.Frame);
        using var picture = frame.Subset(part);
        return Encode(picture, format);
    }

    static byte[] Encode(SKImage picture, SKEncodedImageFormat format)
    {
        using var file = picture.Encode(format, StillQuality);
        return file.ToArray();
    }

    void WriteMusic(IGrouping<string, Lesson> lessons) => Json.Write(
        FileOf(lessons.Key, "lessoncards.json"),
        lessons.ToDictionary(lesson => lesson.Id, lesson => new
        {
            clip = (lesson as VideoLesson)?.Video.Clip,
            chords = (lesson as GameLesson)?.Chords.Distinct(),
            notes = lesson switch
            {
                SongLesson song => Beginning(sources.Arrange(SongName.Parse(song.Song.Name))),
                GameLesson { Items: [.., var item] } => Beginning(sources.Arrange(SongName.Parse(item.Name))),
                _ => null,
            },
        }));

    void DrawStill(Video video)
    {
        using var easel = new Easel(workspace);
        var film = videos.Read(new WantedVideo(video.Clip, video.Instrument.ToLowerInvariant(), 0));
        film.Draw(easel, film.Still);
        using var frame = easel.Frame.Resize(easel.Frame.Info.WithSize(Film.Width / 2, Film.Height / 2),
            new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        using var still = SKImage.FromBitmap(frame);
        Put(video.Instrument, $"{video.Clip}.jpg", Encode(still, SKEncodedImageFormat.Jpeg));
    }

    void DrawChord(StringInstrument strings, string name, ChordShape shape)
    {
        const float left = 66, width = 260, top = 40, fretHeight = 74, bottom = top + ChordShape.DiagramFrets * fretHeight;

        using var easel = new Easel(workspace);
        easel.Canvas.Clear(SKColors.Transparent);
        var wire = Palette.Ink.Faded(0.5);
        for (var fret = 0; fret <= ChordShape.DiagramFrets; fret++)
            easel.Line(new(left, top + fret * fretHeight), new(left + width, top + fret * fretHeight), 3, wire);
        for (var number = 1; number <= strings.Open.Length; number++)
            easel.Line(new(X(number), top), new(X(number), bottom), 3, wire);
        if (shape.FirstFret == 1)
            easel.Line(new(left, top), new(left + width, top), 10, Palette.Ink);
        foreach (var stop in shape.Stops.Where(stop => stop.Fret > 0))
        {
            var y = top + (stop.Fret - shape.FirstFret + 0.5f) * fretHeight;
            easel.Disc(X(stop.String), y, 22, Palette.Finger(stop.Finger));
            easel.Ring(X(stop.String), y, 20, 4, Palette.Ink);
        }
        Put(strings.Name, $"chord_{name.Replace("#", "Sharp")}.png", Encode(easel, Diagram, SKEncodedImageFormat.Png));

        float X(int number) => left + width - width * (number - 1) / (strings.Open.Length - 1);
    }

    string FileOf(string instrument, string name) =>
        Path.Combine(workspace.Media, $"content/{instrument.ToLowerInvariant()}/lessoncards.archive/{name}");

    void Put(string instrument, string name, byte[] content) => Output.Write(FileOf(instrument, name), content);
}
