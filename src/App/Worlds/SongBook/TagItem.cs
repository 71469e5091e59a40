namespace Vesk.App.Worlds;

/// <summary>A tag of the day. One with a single song starts it, any other shows its songs further down.</summary>
public sealed class TagItem : VeskElement
{
    public SongInfo songInfo { get; } = new();

    /// <summary>The chip's width beyond its text.</summary>
    public float addWidth;

    Json_HotTagItem json_HotTagItem = new();

    public void Init(Json_HotTagItem tag)
    {
        json_HotTagItem = tag;
        Node.Name = tag.displayName;
        SetTag(tag.displayName);
    }

    public void SetTag(string caption)
    {
        var tagText = Node.Require<Text>("tagText");
        tagText.Value = caption;
        Node.Width = tagText.PreferredWidth + addWidth;
    }

    protected override void OnCreate() => Node.Require<Button>().OnClick.Add(ClickSetContent);

    void ClickSetContent()
    {
        if (json_HotTagItem.practiceCount > 1)
            SongBookMapPanel.instance?.AppointTagToTagView(json_HotTagItem._id);
        else
            LoadPractice();
        Logger.Log("SongBook", "设置总content的位置");
        TallyoSender.Send_Click(TallyoEventID.PerformMap, "热门标签区域");
    }

    void LoadPractice()
    {
        if (json_HotTagItem.practice._id == "")
        {
            AppLog.Warn($"The tag {json_HotTagItem.displayName} has no song.");
            return;
        }
        songInfo.SetData(json_HotTagItem.practice);
        if (!GlobalData.IsKeyboard || !NotificationOffer.TakesPlaceOfSong())
            app.playgroundManager.LoadSong(songInfo);
    }
}
