namespace Vesk.App.Account;

/// <summary>An account of a social platform or a store, as the local server has made it and this device keeps it.</summary>
public sealed class SocialAccount
{
    public string platformId = "";
    public string nickname = "";
    public string avatar = "";

    /// <summary>The device's accounts of a platform, the one used last at the end.</summary>
    public static List<SocialAccount> Known(string platform) =>
        JsonTree.Parse(ProtectedStorage.Device.Get(ItemOf(platform))).To<List<SocialAccount>>();

    public void Remember(string platform)
    {
        var accounts = Known(platform).Where(other => other.platformId != platformId).Append(this);
        ProtectedStorage.Device.Set(ItemOf(platform), JsonTree.From(accounts).ToString());
    }

    static string ItemOf(string platform) => $"accounts.{platform}";
}
