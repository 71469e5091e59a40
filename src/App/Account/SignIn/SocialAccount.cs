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

    public void Remember(string platform) =>
        Keep(platform, Known(platform).Where(other => other.platformId != platformId).Append(this));

    public static void Forget(List<string> platformIds)
    {
        foreach (var platform in SocialSignInWindow.Platforms)
        {
            var accounts = Known(platform);
            if (accounts.RemoveAll(account => platformIds.Contains(account.platformId)) > 0)
                Keep(platform, accounts);
        }
    }

    static void Keep(string platform, IEnumerable<SocialAccount> accounts) =>
        ProtectedStorage.Device.Set(ItemOf(platform), JsonTree.From(accounts).ToString());

    static string ItemOf(string platform) => $"accounts.{platform}";
}
