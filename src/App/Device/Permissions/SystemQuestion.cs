namespace Vesk.App.Device;

/// <summary>The box in which a phone's system would ask for a permission; it also says what to do without a microphone.</summary>
public sealed class SystemQuestion : Component, IDrawScope
{
    const string TemplatePath = "Prefabs/UI/PopUpPanels/SystemQuestion";

    public Text title = null!;
    public Text detail = null!;
    public PermissionIcon icon = null!;
    public Node question = null!;
    public Node waiting = null!;
    public Node without = null!;

    Action<bool>? answer;
    bool wasAllowed;
    Action? goOnWithout;

    public static void Ask(int code, Action<bool> answer)
    {
        var (titleId, detailId) = code switch
        {
            PermissionUtils.Microphone => ("994001", "994002"),
            PermissionUtils.Camera => ("994003", "994007"),

            // It films the screen.
            PermissionUtils.RecordingCamera => ("994019", "994007"),
            PermissionUtils.Storage => ("994004", "994007"),
            DevicePermissions.Notifications => ("994005", "300210"),
            _ => ("994006", "994007"),
        };
        var box = Open(code, titleId, detailId, answer);
        box.question.Active = true;
        box.wasAllowed = DevicePermissions.Has(code);
    }

    /// <summary>Stays until a microphone is plugged in or the learner gives up.</summary>
    /// <param name="goOnWithout">For what can also be played on the screen; it has a button of its own.</param>
    public static void AwaitMicrophone(Action found, Action givenUp, Action? goOnWithout = null)
    {
        var box = Open(PermissionUtils.Microphone, "994008", "994009", isThere => (isThere ? found : givenUp)());
        box.waiting.Active = true;
        box.without.Active = goOnWithout is not null;
        box.goOnWithout = goOnWithout;
    }

    public void Allow() => Close(true);

    /// <summary>Escape presses this button too, but takes nothing back that was allowed before.</summary>
    public void Deny() => Close(wasAllowed && Input.Current.KeyWentDown(Key.Escape));

    public void GoOnWithout()
    {
        Node.Destroy();
        goOnWithout?.Invoke();
    }

    // Behind the question whether to quit nothing goes on.
    protected override void Update()
    {
        if (waiting.Active && PeluAU.Engine.HasMicrophone && !MessageBox.Instance.IsShow)
            Close(true);
    }

    static SystemQuestion Open(int code, string titleId, string detailId, Action<bool> answer)
    {
        var parent = Stage.Current.Live<CanvasManager>()?.canvasRtf ?? Stage.Current.Root;
        var box = VeskResLoader.LoadAndInstantiate_Base(TemplatePath, parent).Require<SystemQuestion>();
        box.title.Value = StrRes.GetText(titleId);
        box.detail.Value = StrRes.GetText(detailId);
        box.answer = answer;
        box.icon.Show(code);
        return box;
    }

    void Close(bool yes)
    {
        Node.Destroy();
        answer?.Invoke(yes);
    }
}
