namespace Vesk.App.Learning;

/// <summary>
/// The roller of the music box below the cards: its pins rise while the gears turn, and as far as the cards are moved.
/// </summary>
public sealed class BoardRoller : Component
{
    const float LeastStep = 0.01f;

    /// <summary>Units a second.</summary>
    public float speed = 24;

    public RawImage pins = null!;
    public bool isTurning;

    Rect part;

    public void Push(float distance)
    {
        if (Math.Abs(distance) < LeastStep)
            return;
        var height = pins.Texture!.Size.Y;
        part = new Rect(part.X, (part.Y - Math.Abs(distance) / height) % 1, part.Width, part.Height);
        pins.UvRect = part;
    }

    protected override void OnCreate()
    {
        part = new Rect(0, 0, pins.Node.Width / pins.Texture!.Size.X, pins.Node.Height / pins.Texture.Size.Y);
        pins.UvRect = part;
    }

    protected override void Update()
    {
        if (isTurning)
            Push(speed * Clock.DeltaTime);
    }
}
