namespace Vesk.App.Worlds;

/// <summary>The tags of the day, hung on two cords.</summary>
public sealed class TagManager : SongBookManagerFather
{
    /// <summary>The height of each cord.</summary>
    public float[] startPosY = [];

    IReadOnlyList<Json_HotTagItem> hotTags = [];

    public void Init(IReadOnlyList<Json_HotTagItem> tags)
    {
        Clean();
        hotTags = tags;
        InitItems();
        SetLayout();
    }

    public override void InitItems()
    {
        CloneItem(hotTags.Count, selfItem);
        foreach (var (chip, tag) in cloneList.Zip(hotTags))
            chip.Require<TagItem>().Init(tag);
    }

    /// <summary>Each tag goes to the cord that is shorter so far.</summary>
    public override void SetLayout()
    {
        var lengths = new float[startPosY.Length];
        Array.Fill(lengths, startPositionX);
        foreach (var chip in cloneList)
        {
            var cord = Array.IndexOf(lengths, lengths.Min());
            chip.AnchoredPosition = new(lengths[cord], startPosY[cord]);
            lengths[cord] += chip.Width + spacing;
        }
        selfContent.Width = lengths.Max();
    }

    void Clean()
    {
        foreach (var chip in cloneList)
            chip.Destroy();
        cloneList.Clear();
    }
}
