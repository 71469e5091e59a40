using SkiaSharp;

namespace Vesk.Songs;

/// <summary>The instrument that fills a shot. What of it stands still is drawn apart, since most frames show the same.</summary>
public abstract class InstrumentActor(Entrance entrance) : Actor(entrance, UsualPlace)
{
    const double TravelSeconds = 0.6;
    const float CompanyTop = 430;

    /// <summary>Left of it stands the teacher.</summary>
    const float CompanyLeft = 210;

    static readonly SKRect UsualPlace = SKRect.Create(40, 24, 1200, 396);

    /// <summary>Equal for two moments in which the still part looks the same.</summary>
    public abstract object ViewAt(double time);

    public abstract void DrawStill(Easel easel, double time);

    public bool IsAbove(Actor actor) => actor.Place is { MidX: > CompanyLeft, MidY: > CompanyTop };

    /// <summary>How far its lower edge still has to rise while the camera travels.</summary>
    public virtual float LoweredAt(double time) => 0;

    /// <summary>The share of the way from the last shot's view that the camera has travelled.</summary>
    protected float TravelledAt(double time) => Motion.Ease((time - Shot.Start) / TravelSeconds);

    /// <summary>The instrument of the shot before, from which the camera comes.</summary>
    protected T? Last<T>() where T : InstrumentActor =>
        Shot.Film.Shots.IndexOf(Shot) is > 0 and var index ? Shot.Film.Shots[index - 1].Instrument as T : null;

    /// <summary>Whether tiles, blocks or words need the room below the instrument.</summary>
    protected bool HasCompany =>
        Line.Settings.ContainsKey("at")
        || Shot.Actors.Exists(other => other != this && other.Place is { MidX: > CompanyLeft and < 1140 } place && place.MidY > CompanyTop)
        || Shot.Film.Cues.Exists(cue => cue.Place is { } place && place.Y * Film.View.Height > CompanyTop
            && cue.From >= Shot.Start && cue.From < Shot.End);
}
