using SkiaSharp;

namespace Vesk.Songs;

/// <summary>A string or key for as long as it sounds.</summary>
public sealed record Tone(double Time, double End, Stop Stop, Touch Touch)
{
    public bool SoundsAt(double time) => Time <= time && time < End;
}

/// <summary>A beat of the music, and how loud it clicks.</summary>
public sealed record Beat(double Time, float Click);

/// <summary>Words that the app draws over the picture: a caption below it, or a label at a place on it.</summary>
public sealed record Cue(double From, double To, string Simplified, string Traditional, CuePlace? Place = null);

/// <summary>Centre and type size, as shares of the picture's width, height and height.</summary>
public sealed record CuePlace(double X, double Y, double Size)
{
    /// <summary>From the units of the scripts.</summary>
    public static CuePlace At(double x, double y, double size) =>
        new((x - Film.View.Left) / Film.View.Width, y / Film.View.Height, size / Film.View.Height);
}

/// <summary>A marked sentence, which also becomes a short film of its own. One mark of a film has no name.</summary>
public sealed record Guide(string Name, double From, double To);

/// <summary>All that is seen and heard in one video.</summary>
public sealed class Film(StringInstrument? strings)
{
    public const int Width = 1920;
    public const int Height = 1080;
    const double StillAt = 0.6;

    /// <summary>The pixels of one unit in which scripts and actors count.</summary>
    public const float Scale = 1.35f;

    /// <summary>What is seen, in units: scripts place things between 0 and 1280, and above the shore.</summary>
    public static readonly SKRect View = SKRect.Create(640 - Width / Scale / 2, 0, Width / Scale, Height / Scale);

    /// <summary>Null for the keyboard.</summary>
    public StringInstrument? Strings => strings;

    public string Instrument => strings?.Name ?? "keyboard";

    public List<Shot> Shots { get; } = [];

    public List<Cue> Cues { get; } = [];

    /// <summary>Sounds of the app by the time at which they are played.</summary>
    public List<(double Time, string Name)> Effects { get; } = [];

    /// <summary>A show lasts as long as three lessons, so it makes do with half of their frames.</summary>
    public int FrameRate => Song == null ? 30 : 15;

    /// <summary>The song of a show, and when it begins.</summary>
    public (double Time, Song Song)? Song { get; set; }

    public List<Guide> Guides { get; } = [];

    public double Seconds => Shots[^1].End;

    /// <summary>The moment that shows best what the film is about, for a picture of it: in the middle of a note the hands are at rest.</summary>
    public double Still
    {
        get
        {
            var time = Guides.Find(guide => guide.Name == "") is { } guide
                ? double.Lerp(guide.From, guide.To, StillAt)
                : StillAt * Seconds;
            return ShotAt(time).Touches.FindLast(touch => touch.Time <= time && touch.Manner != Manner.Air) is { } touch
                ? touch.Time + touch.Length / 2
                : time;
        }
    }

    /// <summary>When the sentence began that stands below the picture.</summary>
    public double SentenceAt(double time) => Cues.FindLast(cue => cue.Place == null && cue.From <= time)?.From ?? 0;

    public void Draw(Easel easel, double time)
    {
        using var kept = easel.Keep();
        easel.Canvas.Scale(Scale);
        easel.Canvas.Translate(-View.Left, 0);
        ShotAt(time).Draw(easel, time);
    }

    Shot ShotAt(double time) => Shots.FindLast(shot => shot.Start <= time)!;
}
