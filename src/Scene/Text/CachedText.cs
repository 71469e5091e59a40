using System.Numerics;

namespace Vesk.Scene;

/// <summary>
/// One bold line that keeps changing among a few values, such as the number on a pooled object. Each value is shaped once a run,
/// so changing to a known one allocates nothing.
/// </summary>
public sealed class CachedText : Graphic
{
    Text? line;

    public CachedText()
    {
        Color = Color.Rgb(0x1E2452);
        CatchesPointer = false;
    }

    public string Value { get; set => Change(ref field, value); } = "";

    public float FontSize { get; set => Change(ref field, value); } = 28;

    /// <summary>Where the line stands in the rectangle: 0 is left, 0.5 centred, 1 right.</summary>
    public float Align { get; set; } = 0.5f;

    public float PreferredWidth => Line.PreferredWidth;

    protected internal override bool IsInvisible => base.IsInvisible || Value.Length == 0;

    protected internal override Rect Bounds => Line.Bounds.Transform(Placement);

    Text Line => line ??= Stage.Shared<Lines>().Get(Value, FontSize);

    Matrix3x2 Placement =>
        Matrix3x2.CreateTranslation(Node.Rect.Left + Align * (Node.Width - PreferredWidth), Node.Rect.Center.Y);

    /// <summary>Shapes a value ahead of the moment in which it is shown.</summary>
    public static void Prepare(string value, float fontSize) => Stage.Current.Shared<Lines>().Get(value, fontSize);

    protected internal override void Draw(Painter painter)
    {
        painter.Matrix = Placement * painter.Matrix;
        Line.Color = ShownColor;
        Line.Draw(painter);
    }

    void Change<T>(ref T setting, T value) where T : IEquatable<T>
    {
        if (!setting.Equals(value))
        {
            setting = value;
            line = null;
        }
    }

    sealed class Lines
    {
        readonly Dictionary<(string, float), Text> known = [];

        public Text Get(string value, float size)
        {
            if (known.TryGetValue((value, size), out var text))
                return text;
            text = new Text { Value = value, FontSize = size, Bold = true, RichText = false, Wrap = false };
            new Node(value) { Size = default }.Add(text);

            // Reading the measures shapes the line and builds its glyphs.
            _ = (text.PreferredWidth, text.Bounds);
            return known[(value, size)] = text;
        }
    }
}
