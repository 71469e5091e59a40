namespace Vesk.App.Learning;

/// <summary>The stations and level signs of the keyboard's map.</summary>
public sealed class StudyCourseUnlockController_Keyboard : StudyCourseUnlockController
{
    protected override string UnlockBundlePath => "keyboard/studymappanel/unlockaudios";

    protected override void EnableStationBtn(int idx, bool enable) => ShowInNativeSize(
        courseItemsArr[idx].Node.GetOrAdd<Image>(), stationSprites?.GetSprite($"{idx}_courseboard{(enable ? 1 : 2)}"));

    protected override void EnableLevelBtn(int idx, bool enabled)
    {
        if (idx > 0)
            lvBtns[idx].Node.Require<Image>().Sprite = lvSprites?.GetSprite($"{(enabled ? "unlockedlv" : "lockedlv")}{idx}");
    }
}
