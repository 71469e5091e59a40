using System.Numerics;
using System.Runtime.InteropServices;

namespace Vesk.Scene;

/// <summary>
/// Throws sprites or discs from its object's middle. A setting with two numbers is a range to choose from by chance.
/// </summary>
public class Particles : Graphic
{
    const int MostAlive = 1000;

    // The last part of its life, in which a particle fades.
    const float FadingShare = 0.35f;

    readonly List<Particle> alive = [];
    float? emittingFor;
    float owed;
    float reach;

    public Particles() => CatchesPointer = false;

    public Sprite? Sprite { get; set; }

    /// <summary>Each particle takes one of these, multiplied with the colour.</summary>
    public List<Color> Colors { get; set; } = [];

    /// <summary>How many are thrown at once when the effect starts.</summary>
    public int Burst { get; set; } = 24;

    /// <summary>How many follow each second.</summary>
    public float Rate { get; set; }

    public float Duration { get; set; } = 1;

    /// <summary>Whether the effect starts again after its duration.</summary>
    public bool Loop { get; set; }

    public bool PlayOnEnable { get; set; }

    public Vector2 Lifetime { get; set; } = new(0.6f, 1);

    public Vector2 Speed { get; set; } = new(200, 500);

    public Vector2 Size { get; set; } = new(12, 28);

    /// <summary>Degrees a second.</summary>
    public Vector2 Spin { get; set; } = new(-180, 180);

    /// <summary>Degrees anticlockwise from the right.</summary>
    public Vector2 Direction { get; set; } = new(0, 360);

    /// <summary>The size of the rectangle in which particles are born.</summary>
    public Vector2 Area { get; set; }

    /// <summary>What the size is multiplied by at the end of a life.</summary>
    public float EndScale { get; set; } = 0.4f;

    public float Gravity { get; set; }

    /// <summary>How fast the air slows a particle; 0 is not at all.</summary>
    public float Drag { get; set; } = 2;

    public int Count => alive.Count;

    public bool IsPlaying => emittingFor is not null || alive.Count > 0;

    protected internal override bool IsInvisible => base.IsInvisible || alive.Count == 0;

    protected internal override Rect Bounds => default(Rect).Grow(reach);

    public void Play()
    {
        emittingFor = 0;
        Emit(Burst);
    }

    /// <summary>Throws no more; those in the air live on.</summary>
    public void Stop() => emittingFor = null;

    public void Clear()
    {
        Stop();
        alive.Clear();
    }

    public void Emit(int count)
    {
        for (; count > 0 && alive.Count < MostAlive; count--)
        {
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(Choose(Direction)));
            alive.Add(new Particle
            {
                Position = Area * new Vector2(Stage.Random.NextSingle() - 0.5f, Stage.Random.NextSingle() - 0.5f),
                Velocity = new Vector2(cos, sin) * Choose(Speed),
                Lifetime = Choose(Lifetime),
                Size = Choose(Size),
                Spin = float.DegreesToRadians(Choose(Spin)),
                Color = Colors.Count > 0 ? Colors[Stage.Random.Next(Colors.Count)] : Color.White,
            });
        }
    }

    protected override void OnEnable()
    {
        if (PlayOnEnable)
            Play();
    }

    protected override void OnDisable() => Clear();

    protected internal override void Update()
    {
        var step = Clock.DeltaTime;
        if (emittingFor is not null)
            KeepEmitting(step);

        reach = 0;
        var slowing = MathF.Exp(-Drag * step);
        foreach (ref var particle in CollectionsMarshal.AsSpan(alive))
        {
            particle.Age += step;
            particle.Velocity = particle.Velocity * slowing - new Vector2(0, Gravity * step);
            particle.Position += particle.Velocity * step;
            reach = Math.Max(reach, particle.Position.Length() + particle.Size * Math.Max(1, EndScale));
        }
        alive.RemoveAll(static particle => particle.Age >= particle.Lifetime);
    }

    protected internal override void Draw(Painter painter)
    {
        var outer = painter.Matrix;
        foreach (var particle in alive)
        {
            var lived = particle.Age / particle.Lifetime;
            var box = Geometry.Around(default, new Vector2(particle.Size * float.Lerp(1, EndScale, lived)));
            var color = ShownColor * particle.Color * Color.White.WithAlpha(Math.Min(1, (1 - lived) / FadingShare));
            var turn = Matrix3x2.CreateRotation(particle.Spin * particle.Age);
            painter.Matrix = turn * Matrix3x2.CreateTranslation(particle.Position) * outer;
            if (Sprite is null)
                painter.Box(box, color, box.Width);
            else
                painter.Picture(Sprite.Texture, Geometry.FitInside(box, Sprite.Size), color);
        }
    }

    void KeepEmitting(float step)
    {
        owed += Rate * step;
        Emit((int)owed);
        owed %= 1;
        emittingFor += step;
        if (emittingFor < Duration)
            return;
        if (Loop)
            Play();
        else
            Stop();
    }

    float Choose(Vector2 range) => float.Lerp(range.X, range.Y, Stage.Random.NextSingle());

    struct Particle
    {
        public Vector2 Position;
        public Vector2 Velocity;
        public float Age;
        public float Lifetime;
        public float Size;
        public float Spin;
        public Color Color;
    }
}
