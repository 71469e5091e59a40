using Vesk.App.Notation;

namespace Vesk.App.Practice;

/// <summary>The trainer's fretboard: where the fingers go, and for each string a bar that fills while it is heard.</summary>
public sealed class TrainerBoard : Component
{
    const int STR_COUNT = 6;
    const int UkuleleStrings = 4;
    const float GuitarSpacing = 70;
    const float UkuleleSpacing = 105;

    public static readonly Color fillColor = Color.FromBytes(243, 198, 65);

    static readonly Color emptyColor = Color.FromBytes(191, 62, 30);
    static readonly float[] FretColumns = [-204, -103, 0, 103, 204];

    Image[] _fills = [];
    int strings;

    bool IsUkulele => strings == UkuleleStrings;

    float Spacing => IsUkulele ? UkuleleSpacing : GuitarSpacing;

    public void Show(TrainerShape shape)
    {
        strings = shape.Frets.Length;
        for (var index = 0; index < STR_COUNT; index++)
        {
            var wire = Node[$"Wire{index}"];
            wire.Active = _fills[index].Node.Active = index < strings;
            if (index >= strings)
                continue;
            wire.Y = _fills[index].Node.Y = RowOf(strings - index);
            ShowString(_fills[index], shape.Frets[index], shape.Fingers[index], shape.Barre);
        }
        ShowBarre(shape);
    }

    public void Fill(int index, float share) => _fills[index].FillAmount = share;

    protected override void OnCreate() =>
        _fills = [.. Enumerable.Range(0, STR_COUNT).Select(index => Node.Require<Image>($"{index}"))];

    static void ShowString(Image bar, int fret, int finger, TrainerBarre? barre)
    {
        var isMuted = fret == TrainerShape.Muted;
        (bar.Color, bar.FillAmount) = isMuted ? (emptyColor, 1) : (fillColor, 0);
        bar.Node["x"].Active = isMuted;
        var dot = bar.Node["fret"];
        dot.Active = fret >= 1 && fret != barre?.Fret;
        if (dot.Active)
            PlaceFinger(dot, "fg", fret, finger);
    }

    static void PlaceFinger(Node mark, string face, int fret, int finger)
    {
        mark.X = FretColumns[Math.Min(fret, FretColumns.Length) - 1];
        mark.Require<Image>(face).Color = VeskTools.FingerColor(finger);
        mark.Require<Text>("Number").Value = $"{finger + 1}";
    }

    /// <summary>String 1 is the top row.</summary>
    float RowOf(int stringNumber) => ((strings + 1) / 2f - stringNumber) * Spacing;

    void ShowBarre(TrainerShape shape)
    {
        var bar = Node["_barreBar"];
        bar.Active = shape.Barre is not null;
        if (shape.Barre is not { } barre)
            return;
        PlaceFinger(bar, "color", barre.Fret, shape.Fingers[Array.IndexOf(shape.Frets, barre.Fret)]);
        bar.Y = RowOf(IsUkulele ? barre.StartString : strings + 1 - barre.StartString);
        bar.Height = (strings - barre.EndString) * Spacing;
    }
}
