/*
 * Lays out a chord on its strings, six at most, and lights them as they are heard. Show comes
 * first for a chord: it sets strings, on which the rows, Clear and Update depend. Fill then sets
 * one light and decides whether that string trembles, and Update moves the bars each frame. Index
 * 0 is the string with the highest number, which RowOf puts in the bottom row.
 */
using Vesk.App.Notation;

namespace Vesk.App.Practice;

/// <summary>
/// Where the fingers of a chord go on the trainer's neck, and for each string a light that runs from the nut while it is heard.
/// </summary>
public sealed class TrainerBoard : Component
{
    const int STR_COUNT = 6;
    const int UkuleleStrings = 4;
    const float GuitarSpacing = 91;
    const float UkuleleSpacing = 136.5f;
    const float FretWidth = 133;
    const int FretsInView = 5;
    const float TrembleHeight = 2;
    const float TrembleSpeed = 75;

    public static readonly Color fillColor = Color.FromBytes(243, 198, 65);

    static readonly Color emptyColor = Color.FromBytes(191, 62, 30);

    readonly bool[] isHeard = new bool[STR_COUNT];
    Image[] _fills = [];
    Node[] fingers = [];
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
            isHeard[index] = false;
            if (index >= strings)
                continue;
            wire.Y = _fills[index].Node.Y = RowOf(strings - index);
            ShowString(index, shape);
        }
        ShowBarre(shape);
    }

    /// <summary>The string trembles as long as its light grows or is whole.</summary>
    public void Fill(int index, float share)
    {
        // Compared with the old amount, so it must run before the next line. A share that falls
        // stills the string; the cap at 1 lets a count of 18 out of 12 still match a full light.
        isHeard[index] = share > 0 && Math.Min(share, 1) >= _fills[index].FillAmount;
        _fills[index].FillAmount = share;
    }

    /// <summary>Puts out all lights; the fingers stay.</summary>
    public void Clear()
    {
        for (var index = 0; index < strings; index++)
            Fill(index, 0);
    }

    protected override void OnCreate()
    {
        _fills = [.. Enumerable.Range(0, STR_COUNT).Select(index => Node.Require<Image>($"{index}"))];
        fingers = Array.ConvertAll(_fills, bar => bar.Node["fret"]);
    }

    protected override void Update()
    {
        for (var index = 0; index < strings; index++)
        {
            var shift = isHeard[index] ? TrembleHeight * MathF.Sin((float)Clock.Time * TrembleSpeed + index) : 0;
            _fills[index].Node.Y = RowOf(strings - index) + shift;
            // The finger is a child of the bar, so the opposite shift keeps it in place on the
            // neck.
            fingers[index].Y = -shift;
        }
    }

    static void PlaceFinger(Node mark, string face, int fret, int finger)
    {
        // The middle of the fret: fret 1 gives 66.5, and fret 5 or higher gives 598.5.
        mark.X = (Math.Min(fret, FretsInView) - 0.5f) * FretWidth;
        mark.Require<Image>(face).Color = VeskTools.FingerColor(finger);
        mark.Require<Text>("Number").Value = $"{finger + 1}";
    }

    void ShowString(int index, TrainerShape shape)
    {
        var bar = _fills[index];
        var fret = shape.Frets[index];
        var isMuted = fret == TrainerShape.Muted;
        bar.Color = isMuted ? emptyColor : fillColor;
        bar.FillAmount = isMuted ? 1 : 0;
        bar.Node["x"].Active = isMuted;
        // Open and muted strings get no mark, nor do those held at the barre's fret, which
        // ShowBarre draws.
        fingers[index].Active = fret >= 1 && fret != shape.Barre?.Fret;
        if (fingers[index].Active)
            PlaceFinger(fingers[index], "fg", fret, shape.Fingers[index]);
    }

    /// <summary>String 1 is the top row.</summary>
    float RowOf(int stringNumber) => ((strings + 1) / 2f - stringNumber) * Spacing;

    void ShowBarre(TrainerShape shape)
    {
        var bar = Node["_barreBar"];
        bar.Active = shape.Barre is not null;
        if (shape.Barre is not { } barre)
            return;
        // The finger is read from the first string held at the barre's fret, so Frets must contain
        // it.
        PlaceFinger(bar, "color", barre.Fret, shape.Fingers[Array.IndexOf(shape.Frets, barre.Fret)]);
        // StartString 1 is the top row on a ukulele, but the bottom row on a guitar.
        bar.Y = RowOf(IsUkulele ? barre.StartString : strings + 1 - barre.StartString);
        bar.Height = (strings - barre.EndString) * Spacing;
    }
}
