namespace Vesk.Scene;

/// <summary>What all controls share: they can be switched off, and they look pressed or disabled when they are.</summary>
public abstract class Control : Component,
    IPointerDownHandler, IPointerUpHandler, IPointerEnterHandler, IPointerExitHandler, ICursorSource
{
    const float ButtonSink = 7;

    // Sprites and colours are laid over the graphics' own, so screens and copies see only the resting state.
    Image? shownFace;
    Graphic[] greyed = [];
    Node[] sunk = [];
    float depth;
    Look look;
    bool isHeld;
    bool isLeft;

    enum Look { Resting, Pressed, Disabled }

    public bool Interactable { get; set; } = true;

    /// <summary>Also asks the canvas groups above.</summary>
    public bool IsInteractable => Interactable && CanvasGroup.Allows(Node);

    /// <summary>The image that shows the state; without one, that on the same object.</summary>
    public Image? Face { get; set; }

    public Sprite? PressedSprite { get; set; }

    public Sprite? DisabledSprite { get; set; }

    /// <summary>The disabled look of a face that is a plain box.</summary>
    public Color? DisabledColor { get; set; }

    /// <summary>What the labels and icons turn to while the face looks disabled.</summary>
    public Color DisabledLabelColor { get; set; } = Color.Rgb(0x565B78);

    /// <summary>How far the children move down while pressed; unless set, they sink only on a button with an edge.</summary>
    public float? Sink { get; set; }

    public virtual CursorShape Cursor => IsInteractable ? CursorShape.Hand : CursorShape.Arrow;

    /// <summary>Keeps the resting look although not interactable, as a row does while its list is dragged.</summary>
    [NotCopied]
    public bool HidesDisabledLook { get; set; }

    /// <summary>A sprite for a lasting state of the control's own, such as on or focused.</summary>
    protected virtual Sprite? StateSprite => null;

    /// <summary>False while the object is being built or copied, when setting a value is no change to report.</summary>
    protected bool IsInScene => Node is not null && Node.IsWithin(Stage.Root) && Node.Components.Contains(this);

    public virtual void OnPointerDown(PointerEvent e)
    {
        isHeld = true;
        isLeft = false;
    }

    public virtual void OnPointerUp(PointerEvent e)
    {
        isHeld = false;
        ShowState();
    }

    public void OnPointerEnter(PointerEvent e) => isLeft = false;

    public void OnPointerExit(PointerEvent e) => isLeft = true;

    protected internal override void LateUpdate() => ShowState();

    protected override void OnDisable()
    {
        isHeld = false;
        ShowState();
    }

    void ShowState()
    {
        // A group that is switched off while it fades must not turn all its buttons grey.
        var hasDisabledLook = !HidesDisabledLook && (DisabledSprite is not null || DisabledColor is not null);
        var wanted = !Interactable && hasDisabledLook ? Look.Disabled
            : isHeld && !isLeft && IsInteractable ? Look.Pressed
            : Look.Resting;
        if (wanted != look)
            ChangeLook(wanted);

        var sprite = look switch
        {
            Look.Disabled => DisabledSprite,
            Look.Pressed => PressedSprite ?? StateSprite,
            _ => StateSprite,
        };
        shownFace?.StateSprite = null;
        shownFace = sprite is null ? null : Face ?? Node.Get<Image>();
        shownFace?.StateSprite = sprite;
    }

    void ChangeLook(Look wanted)
    {
        foreach (var child in sunk)
            child.Y += depth;
        foreach (var label in greyed)
            label.StateColor = null;

        look = wanted;
        var face = Face ?? Node.Get<Image>();
        depth = Sink ?? (PressedSprite is not null || face?.Edge > 0 ? ButtonSink : 0);
        face?.StateSink = look == Look.Pressed ? depth : 0;
        face?.StateColor = look == Look.Disabled ? DisabledColor : null;
        sunk = look == Look.Pressed ? [.. Node.Children.Where(child => child != Face?.Node)] : [];
        greyed = look == Look.Disabled ? [.. Node.GetAllBelow<Graphic>().Where(IsLabel)] : [];

        foreach (var child in sunk)
            child.Y -= depth;
        foreach (var label in greyed)
            label.StateColor = DisabledLabelColor;
    }

    static bool IsLabel(Graphic graphic) => graphic is Text || graphic.Node.Name == "Icon";
}
