namespace Vesk.App.Practice;

/// <summary>
/// The bar of Practice mode: the position in the song, and the handles A and B of the stretch that is repeated. All its values
/// are shares of the song's length.
/// </summary>
public sealed partial class SliderController : VeskElement
{
    /// <summary>While a loop handle moves, the roll follows in this many steps a beat.</summary>
    const int FixedAmount = 4;
    const float ShadeOpacity = 0.8f;

    static readonly Color blueColor = Color.FromBytes(30, 36, 82);
    static readonly Color yellowColor = Color.FromBytes(243, 198, 65);

    PracticeManager practiceM = null!;
    Slider slider = null!;
    Slider leftSlider = null!;
    Slider rightSlider = null!;
    Node handleTf = null!;
    Image handleCircle = null!;
    Image leftImage = null!;
    Image rightImage = null!;
    bool isDragging;
    float lastValue;

    /// <summary>Where the handles A and B stand.</summary>
    public (float A, float B) Loop
    {
        get => (A, B);
        set
        {
            (leftSlider.Value, rightSlider.Value) = value;
            practiceM.SetStartTimeForPracticeModel(value.A);
            practiceM.SetEndTimeForPracticeModel(value.B);
        }
    }

    TablatureViewController Tablature => practiceM.tablatureVC;

    public void InitAwake()
    {
        practiceM = Node.GetAbove<PracticeManager>()!;
        backgroundRtf = Node["Background"];
        handleTf = Node["_Handle"];
        handleCircle = handleTf.Require<Image>("_circle");
        leftImage = Node.Require<Image>("_leftImage");
        rightImage = Node.Require<Image>("_rightImage");
        slider = Bind(Node, 0, OnValueChange, PointerDown, PointerUp);
        leftSlider = Bind(Node["_LeftSlider"], 0, OnValueChangeOnLeft, PointerDownOnLeft, PointerUpOnLeft);
        rightSlider = Bind(Node["_RightSlider"], 1, OnValueChangeOnRight, PointerDownOnRight, PointerUpOnRight);
        foreach (var shade in Node["Shades"].GetAllBelow<Image>())
            shade.Color = PracticePalette.Current.practiceModelBgColor.WithAlpha(ShadeOpacity);
        ShowLoop();
    }

    public void UpdateValue(float progress)
    {
        if (Node.Active && !isDragging && !isDragLeft)
            slider.Value = progress;
    }

    public void OnPracticeModel()
    {
        // A handle that is hidden while held never hears the release.
        PointerUpOnLeft();
        PointerUpOnRight();
        Loop = (0, 1);
    }

    /// <summary>Shows or hides the handles.</summary>
    public void ControlObject(bool isShow)
    {
        foreach (var name in new[] { "LeftA", "RightB", "_circle", "line", "circle_bg" })
            Node[name].Active = isShow;
        var fill = Node.Require<Image>("_Fill");
        fill.Color = fill.Color.WithAlpha(isShow ? 0.2f : 0.3f);
    }

    static Slider Bind(Node node, float value, Action<float> changed, Action pressed, Action released)
    {
        var control = node.Require<Slider>();
        control.SetSilently(value);
        control.OnValueChanged.Add(changed);
        var trigger = node.Add<UIDragEvent>();
        trigger.SetPressDownEvent(pressed);
        trigger.SetPressUpEvent(released);
        return control;
    }

    void OnValueChange(float value) => slider.Value = Math.Max(A, Math.Min(value, B));

    void PointerDown()
    {
        if (practiceM.ModelType == ModelType.Performance)
            return;
        handleCircle.Color = yellowColor;
        isDragging = true;
        practiceM.CountDown.ResetCountDown();
        practiceM.PauseAudio();
        practiceM.Logs.LogAction("dragSlider");
    }

    void PointerUp()
    {
        if (!isDragging)
            return;
        handleCircle.Color = blueColor;
        isDragging = false;

        // The hold ends without resuming: play goes on at the new position.
        practiceM.pauseCount = Math.Max(0, practiceM.pauseCount - 1);
        practiceM.SliderDragEnd(slider.Value);

        // Behind a box it waits there.
        if (MessageBox.Instance.IsShow)
            practiceM.playToggle.SetValue(false);
    }

    void RefreshView(float value)
    {
        if (value != lastValue)
            Tablature.MoveScore(practiceM.songLengthInSeconds * value, isStartTime: false);
        lastValue = value;
    }
}
