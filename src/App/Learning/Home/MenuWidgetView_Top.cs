namespace Vesk.App.Learning;

/// <summary>The menu bar of the home screen.</summary>
[Scriptable]
public sealed class MenuWidgetView_Top : MenuWidgetView
{
    const float LoneSettingX = -6;

    /// <summary>Holds the buttons of tuner and settings.</summary>
    public Node rect_tunnerParent = null!;

    public static MenuWidgetView_Top? instance => Stage.Current.Live<MenuWidgetView_Top>();

    protected override Vector2 HideAnchorPos => new(0, -rtf.Height);

    protected override string TunerSource => "首页通用导航";

    protected override void KeyboardSetting()
    {
        base.KeyboardSetting();
        rect_tunnerParent.Width /= 2;
        button_setting.Node.X = LoneSettingX;
    }
}
