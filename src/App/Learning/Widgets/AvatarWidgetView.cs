namespace Vesk.App.Learning;

/// <summary>The learner's card in the top bar: picture, name, instrument, grade and level. A tap opens the profile.</summary>
[Scriptable]
public sealed class AvatarWidgetView : WidgetViewBase
{
    const float textMinLength = 222;
    const float TextMaxLength = 310;
    const float bgWidthMinLength = 320;
    const float duration = 0.3f;
    const float TagPadding = 15;

    static readonly Vector2 HideAnchorPos = new(0, 234);
    static readonly Vector2 ButtonPosition = new(170, 35);

    Tween? slide;

    public override void Init()
    {
        UpdateView();
        Listen<ReportAnsweredMessage>(answer =>
        {
            // The lesson that brought a new level was played while the server was away.
            if (answer.IsTo("progress/createOne"))
                UpdateView();
        });
        rtf.AnchoredPosition = HideAnchorPos;
    }

    public override void Show() => Slide(Vector2.Zero);

    public override void Hide() => Slide(HideAnchorPos);

    /// <summary>Puts a button beside the card, where it slides with it.</summary>
    public void Attach(Node button)
    {
        button.SetParent(Node);
        button.AnchoredPosition = ButtonPosition;
        button.Active = true;
    }

    /// <summary>Leaves only the picture.</summary>
    public void HideBg()
    {
        Node["Main/Bg"].Active = Node["Main/UserName"].Active = Node["Main/LevelBg"].Active = false;
        Node["Main/BgPlayMap"].Active = true;
    }

    public override void UpdateView()
    {
        var user = app.userManager.me;
        var name = Node.Require<Text>("Main/UserName");
        name.Value = user?.NickName ?? "";
        name.Node.Width = Math.Min(TextMaxLength, MathF.Ceiling(name.PreferredWidth));
        ShowTags(user?.MyLevel?.levelNum ?? 0);
        SetSuitableBgWidth();
    }

    public void SetSuitableBgWidth()
    {
        var background = Node["Main/Bg"];
        var widest = Math.Max(Node["Main/UserName"].Width, Node["_lvBg"].Width * Node["Main/LevelBg"].Scale.X);
        background.Width = bgWidthMinLength + Math.Max(0, widest - textMinLength);
        rtf.Size = background.Size;
    }

    public void OnClick()
    {
        Panel.LogGlobalButton("Me");
        app.audioManager.PlaySFXOnClickFunItem();
        app.canvasManager.SwitchPanel(VeskPanel.ProfilePanel);
    }

    void Slide(Vector2 to)
    {
        slide?.Kill();
        slide = rtf.TweenAnchored(to, duration);
    }

    void ShowTags(int level)
    {
        // The theme names and colours the instrument's tag; where there are two grades, its ground tells them apart.
        var hasGrades = GlobalData.IsGuitar || GlobalData.IsUkulele;
        var isIntermediate = hasGrades && GlobalData.IsIntermediate;
        var (primary, intermediate) = GlobalData.IsUkulele ? (0x0F8144, 0x0C9463) : (0x0372FF, 0x4B78F6);
        if (hasGrades)
            Node.Require<Image>("_instrumentBg").Color = Color.Rgb(isIntermediate ? intermediate : primary);

        var instrument = Node.Require<Text>("_instrumentTxt");
        var end = PlaceTag("_instrument", instrument.Value, instrument.Node.X);
        end = PlaceTag("_grade", StrRes.GetText(isIntermediate ? "302503" : "302502"), end + 26);
        PlaceTag("_lv", $"Lv.<size=45>{level}</size>", end + 30);
    }

    // The tags' grounds lie one behind the other, each reaching to the end of its own text.
    float PlaceTag(string tag, string caption, float x)
    {
        var text = Node.Require<Text>($"{tag}Txt");
        var ground = Node[$"{tag}Bg"];
        text.Value = caption;
        text.Node.X = x;
        ground.Width = text.PreferredWidth + TagPadding + x - ground.X;
        return x + text.PreferredWidth;
    }
}
