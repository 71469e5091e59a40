namespace Vesk.App.Learning;

/// <summary>
/// The neck behind the days of the plan: a fret for each column, a string for each row, golden as far as it has been played.
/// </summary>
public sealed class PlanNeck : VeskElement
{
    const float BoardSeconds = 0.4f;
    const float FirstSeconds = 0.4f;
    const float NextSeconds = 0.5f;
    const float TrembleSeconds = 0.6f;
    const float Tremble = 3;
    const float ThinnestString = 3.5f;
    const float StringGrowth = 1.2f;

    static readonly int[] InlaidFrets = [3, 5, 7, 9];

    /// <summary>Each holds one piece, which is copied.</summary>
    public Node frets = null!, inlays = null!, strings = null!;

    GridLayoutGroup days = null!;

    Vector2 Pitch => days.CellSize + days.Spacing;

    public void Lay(GridLayoutGroup days, int rows)
    {
        this.days = days;
        var origin = new Vector2(days.Padding.Left, -days.Padding.Top) + new Vector2(-1, 1) * days.Spacing / 2;
        foreach (var (column, fret) in frets.CopyFirstChild(days.Columns - 1).Index())
            fret.AnchoredPosition = new(origin.X + (column + 1) * Pitch.X, 0);
        foreach (var (inlay, fret) in inlays.CopyFirstChild(InlaidFrets.Count(fret => fret <= days.Columns)).Zip(InlaidFrets))
            inlay.AnchoredPosition = origin + new Vector2(fret - 0.5f, -rows / 2) * Pitch;
        foreach (var (row, wire) in strings.CopyFirstChild(rows).Index())
        {
            wire.AnchoredPosition = new(0, origin.Y - (row + 0.5f) * Pitch.Y);
            wire.Height = ThinnestString + row * StringGrowth;
        }
    }

    /// <summary>
    /// Once the board stands, the gold runs on from the days that were played when the plan was last seen, if it ever was.
    /// </summary>
    public void Play(int? from, int to)
    {
        var delay = BoardSeconds + app.canvasManager.HiddenSeconds;
        Gild(from ?? 0);
        Node.TweenValue(from ?? 0, to, from is null ? FirstSeconds : NextSeconds, Gild).Ease(Ease.OutQuad).Delay(delay);
        if (to > from)
            strings.Children[(to - 1) / days.Columns].Shake(TrembleSeconds, Tremble).Delay(delay);
    }

    void Gild(float played)
    {
        foreach (var (row, wire) in strings.Children.Index())
        {
            var inRow = played - row * days.Columns;
            wire["Gold"].Width = inRow < 0 ? 0 : inRow >= days.Columns ? wire.Width : days.Padding.Left + inRow * Pitch.X;
        }
    }
}
