namespace Vesk.App.Account;

/// <summary>Counts down in the place of the button that asks for a code, and then brings the button back.</summary>
public sealed class SMSCodeItem : Component
{
    public Text? text;
    public Node GetSMSCodeButton = null!;

    int count;

    /// <summary>How long it counts once it is shown.</summary>
    public float Seconds { get; set; }

    public void UpdateText() => text!.Value = StrRes.Format("301713", count--);

    protected override void OnEnable()
    {
        text ??= Node.Require<Text>();
        count = (int)MathF.Ceiling(Seconds);
        UpdateText();
        After(Seconds, Finish);
        Every(1, UpdateText);
    }

    protected override void OnDisable() => CancelDelayed();

    void Finish()
    {
        GetSMSCodeButton.Active = true;
        Node.Active = false;
    }
}
