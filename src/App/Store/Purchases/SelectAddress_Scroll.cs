namespace Vesk.App.Store;

/// <summary>A wheel with the names of one level of an address. The name on its middle line counts.</summary>
public sealed class SelectAddress_Scroll : Component, IPointerClickHandler
{
    const double SnapSeconds = 0.15;

    /// <summary>Seconds without a move after which the wheel snaps; until then the hand may go on.</summary>
    const double RestSeconds = 0.1;

    /// <summary>What moves by less in a frame has come to rest.</summary>
    const float Creep = 1;
    const float FadeEachRow = 0.3f;

    public ScrollView scrollRect = null!;
    public float rowHeight = 116;

    List<string> datas = [];
    Text[] items = [];
    int shown;
    int currentSelectIndes;
    float lastY;
    double movedAt;

    public Signal OnSelected { get; } = new();

    public string GetSelectName() => datas.ElementAtOrDefault(currentSelectIndes) ?? "";

    /// <summary>Shows the names, with that one chosen if it is among them, else the first.</summary>
    public void SetDatas(IEnumerable<string> names, string chosen)
    {
        datas = [.. names];
        items = [.. scrollRect.Content!.CopyFirstChild(datas.Count).Select(row => row.Require<Text>())];
        foreach (var (item, name) in items.Zip(datas))
            item.Value = name;
        InitSelect(Math.Max(datas.IndexOf(chosen), 0));
    }

    public void InitSelect(int index)
    {
        scrollRect.StopMovement();
        scrollRect.Content!.KillTweens();
        scrollRect.Content!.Y = index * rowHeight;
        Select(index);
    }

    /// <summary>A tap on a name brings it to the line.</summary>
    public void OnPointerClick(PointerEvent e)
    {
        if (e.IsDragging)
            return;
        var tapped = Array.FindIndex(items, item => item.Node.Contains(e.WorldPosition));
        if (tapped >= 0)
            SnapTo(tapped);
    }

    protected override void Update()
    {
        if (datas.Count == 0)
            return;
        var content = scrollRect.Content!;
        var nearest = Math.Clamp((int)MathF.Floor(content.Y / rowHeight + 0.5f), 0, datas.Count - 1);
        if (nearest != shown)
            SetColor(nearest);
        if (scrollRect.IsDragging || Math.Abs(content.Y - lastY) > Creep)
            movedAt = Clock.Time;
        else if (content.Y != nearest * rowHeight && Clock.Time - movedAt > RestSeconds)
            SnapTo(nearest);
        lastY = content.Y;
        if (!scrollRect.IsDragging && nearest != currentSelectIndes)
            Select(nearest);
    }

    void SnapTo(int index)
    {
        scrollRect.StopMovement();
        movedAt = Clock.Time;
        scrollRect.Content!.TweenY(index * rowHeight, SnapSeconds).Ease(Ease.OutQuad);
    }

    void Select(int index)
    {
        currentSelectIndes = index;
        SetColor(index);
        OnSelected.Raise(this);
    }

    void SetColor(int middle)
    {
        shown = middle;
        foreach (var (index, item) in items.Index())
            item.Color = item.Color.WithAlpha(Math.Max(1 - FadeEachRow * Math.Abs(middle - index), 0));
    }
}
