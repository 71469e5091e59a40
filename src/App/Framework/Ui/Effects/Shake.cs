namespace Vesk.App.Framework;

/// <summary>Shakes its object from side to side, to refuse an input. A field gets the focus, to be put right at once.</summary>
public sealed class Shake : Component
{
    public float moveDelta = 2;
    public float shakeRange = 6;
    public float shakeTime = 0.4f;

    float shakeTimer;
    Vector2 oriPosition;

    public bool isShaking { get; private set; }

    public void BeginShake()
    {
        isShaking = true;
        Node.Get<InputField>()?.Focus();
    }

    /// <summary>Takes the present position as the resting one, after code has moved the object.</summary>
    public void ResetShakePosition()
    {
        oriPosition = Node.AnchoredPosition;
        shakeTimer = shakeTime;
    }

    protected override void OnCreate() => ResetShakePosition();

    protected override void FixedUpdate()
    {
        if (!isShaking)
            return;
        if (shakeTimer <= 0)
        {
            isShaking = false;
            shakeTimer = shakeTime;
            Node.AnchoredPosition = oriPosition;
            return;
        }
        shakeTimer -= Clock.FixedStep;
        Node.X += moveDelta;
        if (Math.Abs(Node.X - oriPosition.X) >= shakeRange)
            moveDelta = -moveDelta;
    }
}
