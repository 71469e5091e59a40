using System.Collections;

namespace Vesk.App.Worlds;

/// <summary>A small stage with a player. A tap opens the film of the show.</summary>
public sealed class VeskShowItem : VeskElement
{
    const double aeTime = 1 / 30.0;
    const float zoomOutSize = 0.95f;
    const float offsetRotateZ = 2;
    const int Wobbles = 4;

    Json_VeskShowPractices json_VeskShowPractices = new();
    Node player = null!;
    Tween? sequence;

    public void Init(Json_VeskShowPractices show)
    {
        json_VeskShowPractices = show;
        Node.Require<TextLengthControl>("songAndAuthorName").ShowSong(show);
        Node.Require<Text>("level").Value = StrRes.GetLevelStr($"{show.level}", show.degree);
        Node.Require<Text>("playerNum").Value = $"{show.playTimes}";
        Node.Require<SongCover>("coverImg").Show(show.veskShowRectangleImage);
        Node.Require<SongCover>("sign").Show(show.image);
        player.Require<SongCover>().Show(show.veskShowArtistImage);
        ShowSelectAnim();
    }

    public Json_VeskShowPractices GetItemData() => json_VeskShowPractices;

    /// <summary>The player of the selected show sways for a while, on a stage with a bright rim.</summary>
    public void ShowSelectAnim()
    {
        StopSelectAnim();
        Node["Rim"].Active = json_VeskShowPractices._id == SongBookMapPanel.SelectVeskShowID;
        if (Node["Rim"].Active)
            StartRoutine(AnimaEvent());
    }

    protected override void OnCreate()
    {
        player = Node["player"];
        Node.Require<Button>().OnClick.Add(ButtonClickEvent);
    }

    void ButtonClickEvent()
    {
        GlobalData.json_VeskShowPractices = json_VeskShowPractices;
        app.canvasManager.GrowFrom(Node["coverImg"]);
        app.canvasManager.SwitchPanel(VeskPanel.VeskShowVideoPlayerPanel);
    }

    IEnumerator AnimaEvent()
    {
        yield return Wait.Until(() => player.Require<SongCover>().IsShown);
        sequence = DoSelectAnim();
    }

    void StopSelectAnim()
    {
        StopRoutine(nameof(AnimaEvent));
        sequence?.Kill();
        player.SetScale(1);
        player.Rotation = 0;
    }

    Tween DoSelectAnim()
    {
        var sway = player.Sequence();
        foreach (var tilt in new[] { offsetRotateZ, -offsetRotateZ })
        {
            sway.Append(player.TweenScale(zoomOutSize, 8 * aeTime)).Join(player.TweenRotation(tilt, 8 * aeTime));
            sway.Append(player.TweenScale(1, 10 * aeTime)).Join(player.TweenRotation(0, 10 * aeTime));
        }
        return sway.Loop(Wobbles).OnComplete(() => sequence = DoSelectAnim2());
    }

    Tween DoSelectAnim2()
    {
        var pulse = player.Sequence();
        foreach (var size in new[] { zoomOutSize, 1, zoomOutSize, 1 })
            pulse.Append(player.TweenScale(size, 13 * aeTime));
        return pulse.OnComplete(() => Node["Rim"].Active = false);
    }
}
