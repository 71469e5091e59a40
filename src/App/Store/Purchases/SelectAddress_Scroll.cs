namespace Vesk.App.Store;

/// <summary>A wheel with the names of one level of an address. The name on its middle line counts.</summary>
public sealed class SelectAddress_Scroll : Component
{
    const double SnapSeconds = 0.15;
    const float FadeEachRow = 0.3f;

    public ScrollView scrollRect = null!;
    public float rowHeight = 116;

    List<string> datas = [];
    Text[] items = [];
    int shown;
    int currentSelectIndes;
    bool wasDragged;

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

    protected override void Update()
    {
        if (datas.Count == 0)
            return;
        var content = scrollRect.Content!;
        var nearest = Math.Clamp((int)MathF.Floor(content.Y / rowHeight + 0.5f), 0, datas.Count - 1);
        if (nearest != shown)
            SetColor(nearest);
        if (wasDragged && !scrollRect.IsDragging)
            content.TweenY(nearest * rowHeight, SnapSeconds).Ease(Ease.OutQuad);
        wasDragged = scrollRect.IsDragging;
        if (!wasDragged && nearest != currentSelectIndes)
            Select(nearest);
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
