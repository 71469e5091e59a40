namespace Vesk.App.Learning;

/// <summary>The stations and level signs of the guitar's maps.</summary>
public sealed class StudyCourseUnlockController_Guitar : StudyCourseUnlockController
{
    public Color levelNormalNumEnabledColor = new(0.75f, 0.25f, 0.12f);
    public Color levelNormalNumLockedColor = new(0.88f, 0.33f, 0.32f);

    protected override string UnlockBundlePath => "guitar/studymappanel/unlockaudios";

    protected override void OnCreate()
    {
        base.OnCreate();
        if (GlobalData.IsIntermediate)
        {
            levelNormalNumEnabledColor = Color.White;
            levelNormalNumLockedColor = Color.Rgb(0xFF3117);
        }
    }

    protected override void EnableStationBtn(int idx, bool enable) => ShowInNativeSize(
        courseItemsArr[idx].Node["Image"].GetOrAdd<Image>(), stationSprites?.GetSprite($"{idx}_courseboard{(enable ? 2 : 1)}"));

    protected override void EnableLevelBtn(int idx, bool enabled)
    {
        if (idx == 0)
            return;
        var sign = lvBtns[idx].Node;
        var board = idx == lvBtns.Length - 1 ? "levelboardfinal" : "levelboard";
        sign.Require<Image>().Sprite = lvSprites?.GetSprite($"{board}{(enabled ? 2 : 1)}");
        if (sign.Children is not [var child, ..] || child.Get<Image>() is not { } number)
            return;
        if (!AppConst.IsRegion_CN)
            number.SetNativeSize();
        number.Color = enabled ? levelNormalNumEnabledColor : levelNormalNumLockedColor;
    }
}
