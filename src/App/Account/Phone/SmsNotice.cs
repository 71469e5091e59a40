namespace Vesk.App.Account;

/// <summary>Shows a text message of the local server at the top of the screen, as a phone would.</summary>
public sealed class SmsNotice : VeskElement, IDrawScope
{
    const float TimeShown = 60;

    public Text message = null!;

    /// <summary>Fetches and shows the newest message that this device has received for the number.</summary>
    public static void ShowLatest(string phone)
    {
        HttpRequest.Get("standIn/listSmsMessages")
            .setOnResponse(reply =>
            {
                if (reply["payload"]["messages"].LastOrDefault(IsForNumber) is { } latest)
                    Show(latest["text"].Text);
            })
            .send();

        // Before it, a 0 or the area code may have been typed.
        bool IsForNumber(JsonTree sms) => phone.EndsWith(sms["phone"].Text.Split(' ')[^1]);
    }

    public static void Dismiss() => Stage.Current.Live<SmsNotice>()?.Close();

    public void Close() => Node.Destroy();

    protected override void OnCreate() => After(TimeShown, Close);

    static void Show(string text)
    {
        Dismiss();
        VeskResLoader.LoadAndInstantiate_Base("Prefabs/UI/PopUpPanels/SmsNotice", CanvasManager.instance.canvasRtf)!
            .Require<SmsNotice>().message.Value = text;
    }
}
