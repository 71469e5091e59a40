namespace Vesk.App.Guidance;

/// <summary>The pulsing circle that a guide lays over the one control which the learner is to press.</summary>
public sealed class GuideClickButton : VeskElement
{
    const float PlacedScale = 0.8f;
    const float InnerScale = 0.3f;

    static readonly CirclePulse WidePulse = new(290, 480, 98, 120);
    static readonly CirclePulse UkulelePulse = new(236, 420, 98, 120);
    static readonly Vector2 KeyboardOffset = new(-13, 39);

    public Button button = null!;
    public Image innerCircle = null!;

    /// <summary>Lies over the whole control, so that it can be pressed wherever the ring is just then.</summary>
    public Node reach = null!;

    public float moveSpeed = 0.5f;
    public float minScale = 1;

    AudioClip? clip;
    float greatSize = 1;
    float smallSize = 1;
    Vector2 startPosition;
    Color startColor;

    public void NewShow(Node transButton, Action action, AudioClip? audioclip)
    {
        Node.Active = true;
        button.OnClick.SafeAddListener(() =>
        {
            action();
            StopAllRoutines();
        });
        button.Node.SetParent(transButton.Parent ?? Stage.Root);
        button.Node.LocalPosition = transButton.LocalPosition;
        button.Node.SetScale(PlacedScale);
        reach.Pivot = transButton.Pivot;
        reach.Size = transButton.Size * transButton.Scale / PlacedScale;
        clip = audioclip;
        ZoomEffect();
    }

    public void NewShow(Node transButton, Action action, float greatSize, float smallSize, AudioClip? audioclip)
    {
        NewShow(transButton, action, audioclip);
        this.greatSize = greatSize;
        this.smallSize = smallSize;
    }

    /// <summary>In the musicality course the circle stays still and silent.</summary>
    public void ZoomEffect()
    {
        if (GlobalData.IsKeyboard)
            Node.AnchoredPosition += KeyboardOffset;
        else if (!GlobalData.IsGuitar && !GlobalData.IsUkulele)
            return;
        var pulse = GlobalData.IsUkulele ? UkulelePulse : WidePulse;
        RestartRoutine(pulse.Run(Node, innerCircle.Node, clip, () => (greatSize, smallSize)));
    }

    public void ReleaseObj() => Node.Destroy();

    /// <summary>Glides to a point of the world, only to mark it.</summary>
    public void Show(Vector2 transPos)
    {
        Node.Active = true;
        innerCircle.Node.SetScale(minScale * InnerScale);
        button.OnClick.Clear();
        button.Node.TweenPosition(transPos, moveSpeed);
    }

    public void ResetButton()
    {
        Node.Position = startPosition;
        innerCircle.Color = startColor;
        innerCircle.Node.SetScale(InnerScale);
    }

    protected override void OnCreate()
    {
        startPosition = Node.Position;
        startColor = innerCircle.Color;
    }
}
