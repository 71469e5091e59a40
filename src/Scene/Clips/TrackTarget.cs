using System.Numerics;

namespace Vesk.Scene;

/// <summary>A track joined to the object that it moves.</summary>
sealed class TrackTarget(Track track, Node node)
{
    readonly Vector4 rest = !track.Relative ? Vector4.Zero : track.Property switch
    {
        TrackProperty.Position => node.AnchoredPosition.AsVector4(),
        TrackProperty.X => new(node.X),
        TrackProperty.Y => new(node.Y),
        TrackProperty.Size => node.Size.AsVector4(),
        TrackProperty.Width => new(node.Width),
        TrackProperty.Height => new(node.Height),
        TrackProperty.Scale => node.Scale.AsVector4(),
        TrackProperty.ScaleX => new(node.Scale.X),
        TrackProperty.ScaleY => new(node.Scale.Y),
        TrackProperty.Rotation => new(node.Rotation),
        _ => Vector4.Zero,
    };

    public void Show(float time)
    {
        if (node.IsDestroyed)
            return;
        var value = rest + track.At(time);
        switch (track.Property)
        {
            case TrackProperty.Position: node.AnchoredPosition = value.AsVector2(); break;
            case TrackProperty.X: node.X = value.X; break;
            case TrackProperty.Y: node.Y = value.X; break;
            case TrackProperty.Size: node.Size = value.AsVector2(); break;
            case TrackProperty.Width: node.Width = value.X; break;
            case TrackProperty.Height: node.Height = value.X; break;
            case TrackProperty.Scale: node.Scale = value.AsVector2(); break;
            case TrackProperty.ScaleX: node.Scale = node.Scale with { X = value.X }; break;
            case TrackProperty.ScaleY: node.Scale = node.Scale with { Y = value.X }; break;
            case TrackProperty.Rotation: node.Rotation = value.X; break;
            case TrackProperty.Alpha: Fade(value.X); break;
            case TrackProperty.Color: node.Require<Graphic>().Color = Color.FromVector(value); break;
            case TrackProperty.Sprite: node.Require<Image>().Sprite = track.Sprites[(int)value.X]; break;
            case TrackProperty.Active: node.Active = value.X != 0; break;
        }
    }

    void Fade(float alpha)
    {
        if (node.Get<CanvasGroup>() == null && node.Get<Graphic>() is { } picture)
            picture.Color = picture.Color.WithAlpha(alpha);
        else
            node.GetOrAdd<CanvasGroup>().Alpha = alpha;
    }
}
