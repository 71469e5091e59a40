using System.Collections;

namespace Vesk.App.Worlds;

/// <summary>The songs of one tag, which can be exchanged for another tag of its kind.</summary>
public sealed class SongMenuItemManager : PooledStrip<SongMenu_SongItem, Json_TagForUserPractice>
{
    const string Level = "level";
    const float WideGap = 107.2f;
    const float SecondsBetweenRecords = 0.05f;

    public SongMenuType songMenuType;

    Json_TagForUser json_TagForUser = new();
    float fullHeight;

    protected override float Gap => Stage.Screen.Ratio > ScreenUtils.LongRatio ? WideGap : spacing;

    bool IsLevelItem => json_TagForUser.category == Level;

    public void SetChangeTag(Json_TagForUser tag)
    {
        json_TagForUser = tag;
        Node.Require<Text>("songMenuName").Value =
            IsLevelItem ? StrRes.GetLevelStr($"{tag.levelWeight}", tag.degree) : tag.displayName;
        Node.Require<SongMenuContentController>().CleanContent();
        Show(tag.practices);
        foreach (var (place, card) in Cards.Index())
            card.Node.Require<RecordPeek>().SlideOut(place * SecondsBetweenRecords);
    }

    /// <summary>A board without songs is taken down.</summary>
    public override void SetLayout()
    {
        base.SetLayout();
        Node.Find("LowerShelf")?.Active = Lines > 1;
        Node.Height = fullHeight + lineHeights[^1] - lineHeights[Lines - 1];
        Node.GetAbove<SongMenuManager>()!.Stack();
    }

    /// <summary>Shows the songs of that theme.</summary>
    public void AppointSwapSongMenu(string appointedTagId) => LoadCurrentSongMenu(SongMenuType.THEMESongMenu, appointedTagId);

    protected override void OnCreate()
    {
        fullHeight = Node.Height;
        Node.Require<Button>("swapSongMenu").OnClick.Add(() => LoadCurrentSongMenu(songMenuType, ""));
    }

    protected override void Fill(SongMenu_SongItem card, Json_TagForUserPractice record) => card.Init(record, IsLevelItem);

    protected override IEnumerable<string> PicturesOf(Json_TagForUserPractice record) => [record.squareImage];

    void LoadCurrentSongMenu(SongMenuType kind, string appointedTagId) => new Http_TagChangeTag
    {
        userId = ServerInterface.getUserId(), tagCategory = kind == SongMenuType.DifficultySongMenu ? Level : "theme",
        originalTagId = json_TagForUser._id, appointedTagId = appointedTagId,
    }.Send(tag =>
    {
        if (IsDestroyed)
            return;
        // A theme that another menu shows changes places with this one's.
        var other = Node.Parent!.GetAllBelow<SongMenuItemManager>().Find(menu => menu.json_TagForUser._id == tag._id);
        other?.RestartRoutine(other.ChangeRecords(json_TagForUser));
        RestartRoutine(ChangeRecords(tag));
    });

    /// <summary>The records slide back into their sleeves before others come out.</summary>
    IEnumerator ChangeRecords(Json_TagForUser tag)
    {
        foreach (var card in Cards)
            card.Node.Require<RecordPeek>().SlideIn();
        yield return Wait.Seconds(RecordPeek.SecondsIn);
        SetChangeTag(tag);
    }
}
