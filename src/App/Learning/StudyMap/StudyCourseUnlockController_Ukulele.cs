namespace Vesk.App.Learning;

/// <summary>The stations and level signs of the ukulele's maps.</summary>
public sealed class StudyCourseUnlockController_Ukulele : StudyCourseUnlockController
{
    static readonly Color LockedNumberColor = Color.Rgb(0xFB581F);

    protected override string UnlockBundlePath => "ukulele/studymappanel/unlockaudios";

    protected override void EnableStationBtn(int idx, bool enable)
    {
        var station = courseItemsArr[idx].Node;
        var picture = GlobalData.IsPrimary ? station[0] : station;
        ShowInNativeSize(picture.GetOrAdd<Image>(), stationSprites?.GetSprite($"{idx}-{(enable ? "r" : "w")}"));
    }

    protected override void EnableLevelBtn(int idx, bool enabled)
    {
        var sign = lvBtns[idx].Node;
        if (GlobalData.IsPrimary)
        {
            ShowBoard(sign, $"lv{idx}-{(enabled ? "r" : "w")}");
            return;
        }
        var reached = sign["RedImage"];
        var unreached = sign["GreenImage"];
        reached.Active = enabled;
        unreached.Active = !enabled;
        ShowBoard(enabled ? reached : unreached, $"lv_bg_{idx}-{(enabled ? "r" : "g")}");
        sign.Require<Image>("Text").Color = enabled ? Color.White : LockedNumberColor;
    }

    void ShowBoard(Node board, string sprite)
    {
        var image = board.Require<Image>();
        image.Sprite = lvSprites?.GetSprite(sprite);
        if (!AppConst.IsRegion_CN)
            image.SetNativeSize();
    }
}
