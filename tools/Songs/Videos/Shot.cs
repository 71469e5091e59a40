using SkiaSharp;

namespace Vesk.Songs;

/// <summary>A stretch of a video in which the same actors follow the same music.</summary>
public sealed class Shot(Film film, double start, SKColor ground)
{
    const double LongestRing = 2.4;

    /// <summary>The ground on which the teacher stands, and the words of the app over it.</summary>
    const string Shore = "M-80 620C60 590 200 596 330 602C520 612 640 622 800 614C980 604 1180 588 1360 606V810H-80Z";
    const float ShoreEdge = 16;

    /// <summary>What stands on the hills of a shot without an instrument, by its foot, but only where nothing else does.</summary>
    static readonly (string Name, float X, float Foot, float Height)[] Scenery =
        [("map-tree-green", -14, 548, 100), ("map-house-headstock", 1216, 556, 140), ("map-tree-gold", 1296, 566, 116)];

    public Film Film => film;

    public double Start => start;

    public double End { get; set; }

    /// <summary>When the instrument is turned over, so that its strings lie as the lanes of the app do.</summary>
    public double? TurnsAt { get; set; }

    public List<Actor> Actors { get; } = [];

    public List<Touch> Touches { get; } = [];

    public List<Touch> Sung { get; } = [];

    public List<Beat> Beats { get; } = [];

    public double BeatSeconds => Beats[1].Time - Beats[0].Time;

    /// <summary>The strings or keys that glow from each time on.</summary>
    public List<(double Time, int[] Lit)> Glows { get; } = [];

    /// <summary>To be read once the shot is complete.</summary>
    public List<Tone> Tones => field ??= [.. Touches.Where(touch => touch.Manner != Manner.Air).SelectMany(TonesOf)];

    public Touch? TouchAt(double time) => Touches.FindLast(touch => touch.Time <= time);

    public bool IsLit(int stringOrKey, double time) =>
        Glows.FindLast(glow => glow.Time <= time).Lit?.Contains(stringOrKey) == true;

    /// <summary>1 at the moment of a touch, falling to 0 soon after.</summary>
    public float Pulse(double time) => TouchAt(time) is { } touch ? 1 - Motion.Ease((time - touch.Time) / 0.35) : 0;

    /// <summary>Stands in place of wall and shore.</summary>
    StageActor? Set => Actors.OfType<StageActor>().FirstOrDefault();

    public InstrumentActor? Instrument => Actors.OfType<InstrumentActor>().FirstOrDefault();

    /// <summary>The names of the pictures that it draws beside those of its actors.</summary>
    public IEnumerable<string> Pictures => HasHills ? Scenery.Select(each => each.Name) : [];

    bool HasHills => Instrument == null && Set == null && ground != Palette.Night;

    public void Draw(Easel easel, double time)
    {
        easel.Still((ground, Instrument?.ViewAt(time), Set), () =>
        {
            DrawWall(easel);
            Instrument?.DrawStill(easel, time);
            Set?.Perform(easel, time);
        });
        Instrument?.Perform(easel, time);
        if (HasHills)
            DrawScenery(easel);
        var others = Actors.Where(actor => actor != Instrument && actor != Set).ToLookup(actor => SinkAt(actor, time) > 0);
        foreach (var rising in others[true])
        {
            using var kept = easel.Keep();
            easel.Canvas.Translate(0, SinkAt(rising, time));
            rising.Perform(easel, time);
        }
        if (Set == null)
            DrawShore(easel);
        foreach (var actor in others[false])
            actor.Perform(easel, time);
    }

    /// <summary>While the camera travels, what stands below the instrument comes up with it from behind the shore.</summary>
    float SinkAt(Actor actor, double time) => Instrument?.IsAbove(actor) == true ? Instrument.LoweredAt(time) : 0;

    void DrawShore(Easel easel)
    {
        easel.Shape(Shore, ground.Darker());
        using var kept = easel.Keep();
        easel.Canvas.Translate(0, ShoreEdge);
        easel.Shape(Shore, ground);
    }

    void DrawWall(Easel easel)
    {
        var isNight = ground == Palette.Night;
        easel.Canvas.Clear(isNight ? Palette.Ink : Palette.Wall);
        easel.Disc(120, 296, 348, isNight ? Palette.White.Faded(0.04) : Palette.WallDisc);
        easel.Disc(120, 296, 244, Palette.White.Faded(isNight ? 0.05 : 0.45));
        if (!HasHills)
            return;
        easel.Oval(Easel.Around(980, 660, 1100, 420), Palette.FarHill);
        easel.Oval(Easel.Around(200, 680, 900, 320), Palette.NearHill);
    }

    void DrawScenery(Easel easel)
    {
        foreach (var (name, x, foot, height) in Scenery)
        {
            var place = Easel.Around(x, foot - height / 2, height, height);
            if (!Actors.Exists(actor => actor.Place.IntersectsWith(place)))
                easel.Picture(name, place.MidX, place.MidY, height);
        }
    }

    IEnumerable<Tone> TonesOf(Touch touch) => (touch.Has(Marks.Up) ? touch.Stops.Reverse() : touch.Stops)
        .Select((stop, index) => new Tone(touch.Time + index * touch.Spread, EndOf(touch, stop), stop, touch));

    /// <summary>The strings of a held chord ring on until they are struck again, damped, or the hand lets go.</summary>
    double EndOf(Touch touch, Stop stop)
    {
        if (touch.Has(Marks.PalmMute | Marks.Chop) || touch.Manner == Manner.Dies)
            return touch.Time + Math.Min(touch.Length, touch.Has(Marks.Chop) ? 0.09 : 0.22);
        if (touch.Shape == null)
            return touch.End;
        var next = Touches.Find(other => other.Time > touch.Time && other.Manner != Manner.Air
            && (other.Shape != touch.Shape || other.Has(Marks.Chop) || other.Stops.Any(each => each.String == stop.String)));
        return Math.Min(next?.Time ?? End, Math.Max(touch.End, touch.Time + LongestRing));
    }
}
