using System.Security.Cryptography;

namespace Vesk.Server;

/// <summary>A code with which a learner brings friends: as a referral, or for one of the campaigns.</summary>
sealed record Invitation(string Code, string Learner, string Campaign)
{
    public const string Referral = "";
    public const string Musicality = "musicality-campaign-202007";

    const string Cause = "invitation";
    const int CodeLength = 6;

    /// <summary>Without those that look alike.</summary>
    const string Characters = "ACDEFGHJKLMNPQRTUVWXY34679";

    /// <summary>The learner's own, which is always the same.</summary>
    public static Invitation Of(Learner learner, string campaign)
    {
        learner.Sql.Run(
            $"""
             insert into invitations values ({RandomNumberGenerator.GetString(Characters, CodeLength)}, {learner.Id}, {campaign})
             on conflict (learner, campaign) do nothing
             """);
        return learner.Sql.First<Invitation>(
            $"select code, learner, campaign from invitations where learner = {learner.Id} and campaign = {campaign}")!;
    }

    /// <summary>Spaces and small letters in a code don't matter.</summary>
    public static Invitation? Find(Sql sql, string code) => sql.First<Invitation>(
        $"select code, learner, campaign from invitations where code = {code.Replace(" ", "").ToUpperInvariant()}");

    public static int FriendsOf(Learner learner, string campaign) => learner.Sql.First<int>(
        $"""
         select count(*) from friends join invitations using (code)
         where invitations.learner = {learner.Id} and campaign = {campaign}
         """);

    /// <summary>Nobody invites themselves, and a friend comes once for each campaign, whoever has asked them.</summary>
    public bool IsOpenTo(Learner friend) => friend.Id != Learner && friend.Wallet.Paid(Cause, Campaign) is null;

    public void Accept(Learner friend, Reward welcome)
    {
        friend.Sql.Run($"insert into friends values ({Code}, {friend.Id}, {friend.Now})");
        friend.Wallet.Pay(welcome, Cause, Campaign);
    }
}
