/*
 * Runs the corner buttons of the song's screen and keeps their look in step with the song and the
 * gift offer. Each mode switch refreshes the favourite marks and gift buttons and then packs the
 * visible buttons to the right. The popups opened here are tied to the play toggle, which is
 * switched off for gifts and when popups are closed.
 */
using Vesk.App.Guidance;
using Vesk.App.Store;

namespace Vesk.App.Practice;

/// <summary>The buttons of the upper right corner: favourite, picture of the hand, gifts.</summary>
public sealed class SongButtons : SongPart
{
    const float space = 17;
    const int GiftSortingOrder = 3;

    /// <summary>The buttons from right to left.</summary>
    public Node[] needAdaptiveRightRectChilds = [];

    HandHintPanel? handHintPanel;

    /// <summary>Packs the buttons that are shown against the right edge.</summary>
    public void AdaptiveRightRectChild()
    {
        // Hidden buttons take no room. With visible widths of 60 and 40 and the space of 17, the X
        // values are 0, -77 and, for a third button, -134.
        var currPosX = 0f;
        foreach (var button in needAdaptiveRightRectChilds.Where(button => button.ActiveInHierarchy))
        {
            button.X = -currPosX;
            currPosX += button.Width + space;
        }
    }

    public void SelectFavorite() => SongReports.ToggleFavorite(Song.practice, UpdateFavoritesState);

    /// <summary>
    /// With no song the pattern does not match, and both marks are hidden.
    /// </summary>
    public void UpdateFavoritesState() =>
        Node["favoritePerformTrueImg"].Active = Node["favoritePracticeTrueImg"].Active = Song.practice is { isFavorited: true };

    public void OnClickHandOnPerformModel()
    {
        var fingers = GlobalData.IsGuitar ? HandHintPanel.DirectionType.HandColor : HandHintPanel.DirectionType.UHandColor;
        handHintPanel = HandHintPanel.getClone().Require<HandHintPanel>();
        handHintPanel.Open(false, fingers, Song);
        Song.Logs.SendActionLog("fingering", "Performace");
    }

    public void CloseAllPopups()
    {
        Song.playToggle.SetValue(false);
        // Null as long as the hand picture has not been opened.
        handHintPanel?.Node.Destroy();
        TeacherHelp.Close(Node);
    }

    public void GiftClick()
    {
        app.audioManager.PlaySFXOnClickFunItem();
        GiftBagPanel.Open();
        TallyoSender.Send_Event_Key_Value(TallyoEventID.Package, "initiativeClick", "练习演奏界面");
        // The check ensures that the canvas changed below belongs to the gift panel and not to
        // another panel on top.
        if (Song.ModelType == ModelType.Practice && app.canvasManager.CheckTopPanel(VeskPanel.GiftBagPanel))
        {
            var canvas = app.canvasManager.ReturnTopPanel()!.Node.GetOrAdd<Canvas>();
            canvas.OverrideSorting = true;
            canvas.SortingOrder = GiftSortingOrder;
        }
        Song.playToggle.SetValue(false);
    }

    public void CheckGiftBagShow() => Node["GiftBtn"].Active = Node["PracticeGiftBtn"].Active = GlobalData.CheckShowGift;

    public override void OnModeSwitched(bool isPerformance)
    {
        UpdateFavoritesState();
        CheckGiftBagShow();
        // Comes last, since packing depends on which buttons the gift check has just shown or
        // hidden.
        AdaptiveRightRectChild();
    }
}
