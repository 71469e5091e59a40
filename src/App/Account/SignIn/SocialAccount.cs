namespace Vesk.App.Account;

/// <summary>An account of a social platform or a store, as the local server has made it and this device keeps it.</summary>
public sealed class SocialAccount
{
    public string platformId = "";

    /// <summary>The name with which it was made.</summary>
    public string nickname = "";
    public string avatar = "";

    /// <summary>The name that its learner bears now; empty until the app knows who that is.</summary>
    public string learnerName = "";

    /// <summary>The device's accounts of a platform, the one used last at the end.</summary>
    public static List<SocialAccount> Known(string platform) =>
        JsonTree.Parse(ProtectedStorage.Device.Get(ItemOf(platform))).To<List<SocialAccount>>();

    /// <summary>The account that a name opens. Those made with it go before those whose learner has taken it since.</summary>
    public static SocialAccount? Find(string platform, string name)
    {
        var known = Known(platform);
        return known.Find(account => account.nickname == name)
            ?? known.Find(account => account.nickname.Equals(name, StringComparison.OrdinalIgnoreCase))
            ?? known.FindLast(account => account.learnerName == name)
            ?? known.FindLast(account => account.learnerName.Equals(name, StringComparison.OrdinalIgnoreCase));
    }

    /// <summary>The name by which the account used last opens again; null if there is none.</summary>
    public static string? LastName(string platform) => Known(platform).LastOrDefault() is not { } last ? null
        : last.learnerName.Length > 0 && Find(platform, last.learnerName)?.platformId == last.platformId ? last.learnerName
        : last.nickname;

    /// <summary>Notes what the learner to whom these accounts lead is called now.</summary>
    public static void RememberName(List<string> platformIds, string name)
    {
        foreach (var platform in SocialSignInWindow.Platforms)
        {
            var accounts = Known(platform);
            var renamed = accounts.FindAll(each => platformIds.Contains(each.platformId) && each.learnerName != name);
            renamed.ForEach(account => account.learnerName = name);
            if (renamed.Count > 0)
                Keep(platform, accounts);
        }
    }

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
