/*
 * Reads a script line by line and builds up a Film, with a running time in seconds that some steps
 * move on and others merely note. Take sorts lines by their verb: a scene opens a shot, and what
 * follows adds captions, touches, sounds or actors to the latest shot. Captions and labels stay
 * open until a later step shows when they end, so EndCaption and EndShot have to run before their
 * successors begin. Read creates a new reader for each film and closes the last shot itself.
 */
namespace Vesk.Songs;

/// <summary>Turns a script of content/videos into the film for one instrument; docs/media.md describes the scripts.</summary>
public sealed class FilmReader
{
    const double SecondsPerCharacter = 0.25;
    const double ShortestCaption = 2;
    const double ReadingHeadStart = 1.2;
    const double Breath = 0.6;
    const float Click = 0.3f;
    const float StressedClick = 0.6f;

    readonly Film film;
    readonly SongSources sources;
    readonly Song? song;
    readonly ExampleReader examples;
    /// <summary>
    /// The script's clock. Steps that take time add to it, and whatever starts next starts here.
    /// </summary>
    double now;
    double beatSeconds = 0.75;
    /// <summary>
    /// The sentence being shown. It joins the film only in EndCaption, once its end is known.
    /// </summary>
    Cue? caption;

    /// <summary>The line "guide" before the caption.</summary>
    ScriptLine? mark;
    /// <summary>
    /// The labels of the current shot, held back until EndShot can cut them to its length.
    /// </summary>
    readonly List<Cue> labels = [];

    FilmReader(StringInstrument? strings, SongSources sources, Song? song)
    {
        film = new Film(strings);
        examples = new ExampleReader(strings == null ? null : sources.Chords(strings));
        this.sources = sources;
        this.song = song;
    }

    /// <param name="song">What the line "song" plays.</param>
    public static Film Read(IEnumerable<ScriptLine> lines, string instrument, SongSources sources, Song? song = null)
    {
        // A name that none of the string instruments has leaves null, which stands for the
        // keyboard from here on.
        var reader = new FilmReader(Array.Find(StringInstrument.All, strings => strings.Name == instrument), sources, song);
        // A line without "only" is given the current instrument as its value and so passes the
        // test.
        foreach (var line in lines.Where(line => line.Settings.GetValueOrDefault("only", instrument).Split(',')
            .Contains(instrument)))
        {
            reader.Take(line with { Words = [.. line.Words.Select(word => word.Replace("$instrument", instrument))] });
        }
        reader.EndShot();
        return reader.film;
    }

    void Take(ScriptLine line)
    {
        // A guide closes the caption before it, so a missing caption here means that its sentence
        // has yet to come.
        if (mark != null && caption == null && line.Verb != "say")
            throw mark.Error("\"guide\" stands right before a sentence");
        if (line.Verb == "scene")
        {
            EndShot();
            film.Shots.Add(new Shot(film, now, line.Words is ["night"] ? Palette.Night : Palette.Ground(film.Strings)));
            return;
        }
        var shot = film.Shots.LastOrDefault() ?? throw line.Error("a script begins with \"scene\"");
        switch (line.Verb)
        {
            case "say":
                // This may move the clock to give time for reading, so it has to come before the
                // new cue takes its start from there.
                EndCaption();
                caption = ReadCue(line, line.Word(0));
                now += ReadingHeadStart;
                break;
            case "label":
                var place = CuePlace.At(line.Setting("x", 0), line.Setting("y", 0), line.Setting("size", 40));
                // Without "for" the end is infinite until EndShot cuts it.
                labels.Add(ReadCue(line, line.Word(0)) with { Place = place,
                    To = now + line.Setting("for", double.PositiveInfinity) });
                break;
            case "tempo":
                // The number is in beats per minute: 120 makes a beat half a second.
                beatSeconds = 60 / line.Number(line.Word(0));
                break;
            case "wait":
                now += line.Number(line.Word(0));
                break;
            case "play":
                Play(line, shot);
                break;
            case "sing":
                // A reader of its own takes the notes as pitches and leaves the played chord and
                // last touch alone. The clock stays put, so what is played next sounds along with
                // the singing.
                shot.Sung.AddRange(new ExampleReader(null).Read(line, now, beatSeconds).Touches);
                break;
            case "song":
                PlaySong(song ?? throw line.Error("only a show has a song"), shot);
                break;
            case "sound":
                film.Effects.Add((now, line.Word(0)));
                break;
            case "glow":
                shot.Glows.Add((now,
                    [.. line.Words.Select(word => int.TryParse(word, out var number) ? number : line.Pitch(word))]));
                break;
            case "turn":
                shot.TurnsAt = now;
                now += BoardActor.TurnSeconds;
                break;
            case "guide":
                // The earlier caption has to end before the mark is set, or it would be taken for
                // the marked sentence.
                EndCaption();
                mark = line;
                now = VideoEncoder.CutAfter(now);
                break;
            default:
                shot.Actors.Add(Cast(new Entrance(line, shot, now)));
                break;
        }
    }

    Actor Cast(Entrance entrance) => entrance.Line.Verb switch
    {
        "picture" => new PictureActor(entrance),
        "stage" => new StageActor(entrance),
        "learner" => new LearnerActor(entrance),
        "card" => new CardActor(entrance),
        "spot" => new SpotActor(entrance),
        "hand" => new HandActor(entrance),
        "instrument" => film.Strings == null ? new KeysActor(entrance) : new BoardActor(entrance),
        "roll" => new RollActor(entrance),
        "row" => new RowActor(entrance),
        "drops" => new DropsActor(entrance),
        "tuner" => new TunerActor(entrance),
        "staff" => new StaffActor(entrance),
        "chord" => new ChordActor(entrance, ShapeAt(entrance.Line, 0), ShapeAt(entrance.Line, 1)),
        var verb => throw entrance.Line.Error($"unknown step \"{verb}\""),
    };

    /// <summary>
    /// Null when the line has no such word, so a chord step may name one shape or two.
    /// </summary>
    ChordShape? ShapeAt(ScriptLine line, int index) => index < line.Words.Length ? examples.Shape(line, line.Words[index]) : null;

    void Play(ScriptLine line, Shot shot)
    {
        var (touches, end) = examples.Read(line, now, beatSeconds);
        shot.Touches.AddRange(touches);
        var group = (int)line.Setting("click", 0);
        // The hundredth of a beat keeps a rounding error from adding a beat at the very end. Four
        // beats of 0.75 seconds give indexes 0 to 3, as index 4 would start past 3 seconds.
        for (var index = 0; now + (index + 0.01) * beatSeconds < end; index++)
        {
            shot.Beats.Add(new Beat(now + index * beatSeconds,
                group == 0 ? 0 : group > 1 && index % group == 0 ? StressedClick : Click));
        }
        now = end;
    }

    void PlaySong(Song shown, Shot shot)
    {
        var tune = shown.Tune;
        shot.Touches.AddRange(shown.Strokes.Select(stroke =>
            new Touch(now + tune.SecondsAt(stroke.Start), tune.SecondsAt(stroke.Length), stroke.Stops, stroke.Marks,
                stroke.Shape)));
        film.Song = (now, shown);
        // Strokes and lyrics count from the song's beginning, so both are shifted by the clock
        // before it moves on.
        film.Cues.AddRange(LyricCues.Of(tune, sources.Wordings(), now));
        now += tune.Seconds;
    }

    Cue ReadCue(ScriptLine line, string text) => text.Split('/') switch
    {
        [var both] => new Cue(now, now, both, both),
        [var simplified, var traditional] => new Cue(now, now, simplified, traditional),
        _ => throw line.Error("words are written simplified/traditional"),
    };

    /// <summary>Waits until there has been time to read the caption.</summary>
    void EndCaption()
    {
        if (caption == null)
            return;
        // Twelve characters ask for 3 seconds, and fewer than eight get the shortest time of 2. If
        // the steps since then took longer, the caption ends a breath after them instead.
        var read = caption.From + Math.Max(ShortestCaption, caption.Simplified.Length * SecondsPerCharacter);
        now = Math.Round(Math.Max(now + Breath, read), 3);
        film.Cues.Add(caption with { To = now });
        if (mark != null)
            film.Guides.Add(new Guide(mark.Words.FirstOrDefault("")!, caption.From, now));
        caption = null;
        mark = null;
    }

    void EndShot()
    {
        // Has to come first, as it may move the clock that ends both the labels and the shot.
        EndCaption();
        film.Cues.AddRange(labels.Select(label => label with { To = Math.Min(label.To, now) }));
        labels.Clear();
        // Before the first scene there is no shot to end.
        if (film.Shots is [.., var shot])
            shot.End = now;
    }
}
