namespace Vesk.App.Device;

/// <summary>Tells the server where a learner's notifications go, once the device's token and the session are known.</summary>
public static class PushRegister
{
    public const string DefaultProvider = "Mob";
    const string HuaweiTokenFile = "__PushToken.txt";

    static Tokens Run => Stage.Current.Shared<Tokens>();

    /// <param name="token">The device's token, a "|" and the provider's name.</param>
    public static void SetPushToken(string token)
    {
        if (!AppConst.IsHuaWei)
            Run.pushToken = token;
    }

    /// <summary>An empty argument leaves what is known.</summary>
    public static void Register(string token, string sessionToken)
    {
        if (token != "")
            SetPushToken(token);
        if (sessionToken != "")
            Run.quorvaneToken = sessionToken;
        if (AppConst.IsHuaWei)
            TakeHuaweiToken();
        if (Run.quorvaneToken == "" || Run.pushToken.Split('|') is not [var deviceToken, var provider, ..])
            return;
        HttpRequest.Post("/push/register")
            .set("userToken", Run.quorvaneToken).set("deviceToken", deviceToken).set("provider", provider)
            .setOnResponse(reply => AppLog.Info($"Push registered: {reply["payload"]["ok"].AsBool}"))
            .setOnNetError(() => AppLog.Info("Push not registered: no network"))
            .send();
    }

    static void TakeHuaweiToken()
    {
        var path = Path.Combine(UConfig.DataFolder, HuaweiTokenFile);
        if (AtomicFile.TryRead(path) is not { } token)
            return;
        Run.pushToken = $"{token}|Huawei";
        File.Delete(path);
    }

    sealed class Tokens
    {
        public string pushToken = "";
        public string quorvaneToken = "";

        public Tokens() => MessageManager.RegisterMessage(typeof(SessionEndedMessage), _ => quorvaneToken = "");
    }
}
