namespace Vesk.Scene;

/// <summary>A control that is on or off.</summary>
public class Toggle : Control, IPointerClickHandler
{
    bool isOn;

    /// <summary>A real change is reported inside the call, also on a hidden toggle.</summary>
    public bool IsOn { get => isOn; set => Set(value, reports: true); }

    public ToggleGroup? Group
    {
        get;
        set
        {
            field?.Members.Remove(this);
            field = value;
            if (IsRunning)
                JoinGroup();
        }
    }

    /// <summary>What the face shows while on.</summary>
    public Sprite? OnSprite { get; set; }

    /// <summary>An object that is shown only while on.</summary>
    public Node? OnMark { get; set; }

    /// <summary>An object that is shown only while off.</summary>
    public Node? OffMark { get; set; }

    /// <summary>What the first text below turns to while on.</summary>
    public Color? OnLabelColor { get; set; }

    public Signal<bool> OnValueChanged { get; } = new();

    protected override Sprite? StateSprite => isOn ? OnSprite : null;

    public void SetSilently(bool value) => Set(value, reports: false);

    public void OnPointerClick(PointerEvent e)
    {
        if (IsInteractable)
            IsOn = !IsOn;
    }

    protected override void OnEnable()
    {
        ShowMarks();
        JoinGroup();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        Group?.Members.Remove(this);
    }

    void JoinGroup()
    {
        Group?.Members.Add(this);
        if (isOn)
            Report(TurnOthersOff());
    }

    void Set(bool value, bool reports)
    {
        if (value == isOn || (!value && IsRunning && Group is { Enabled: true, AllowAllOff: false }))
            return;
        Show(value);
        var others = value ? TurnOthersOff() : [];
        if (!reports || !IsInScene)
            return;
        Report(others);
        OnValueChanged.Raise(this, value);
    }

    Toggle[] TurnOthersOff()
    {
        if (!IsRunning || Group is not { Enabled: true })
            return [];
        var others = Group.Members.Where(other => other != this && other.isOn).ToArray();
        foreach (var other in others)
            other.Show(false);
        return others;
    }

    static void Report(Toggle[] turnedOff)
    {
        foreach (var toggle in turnedOff)
            toggle.OnValueChanged.Raise(toggle, false);
    }

    void Show(bool value)
    {
        isOn = value;
        if (IsInScene)
            ShowMarks();
    }

    void ShowMarks()
    {
        OnMark?.Active = isOn;
        OffMark?.Active = !isOn;
        if (OnLabelColor is not null)
            Node.GetBelow<Text>()?.StateColor = isOn ? OnLabelColor : null;
    }
}
