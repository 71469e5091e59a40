namespace Vesk.App.Account;

/// <summary>A profile has been applied to the signed-in user.</summary>
public sealed class RefreshUserProfileMessage : Message
{
    public readonly Json_UserProfile profile;

    public RefreshUserProfileMessage(Json_UserProfile profile)
    {
        this.profile = profile;
        Publish();
    }
}

/// <summary>
/// The session has ended, whatever ended it. Whoever keeps something of its learner beyond an open screen forgets it now.
/// </summary>
public sealed class SessionEndedMessage : Message
{
    public SessionEndedMessage() => Publish();
}

/// <summary>The signed-in user has a new picture.</summary>
public sealed class RefreshAvatarMessage : Message
{
    public readonly Texture avatarTex;

    public RefreshAvatarMessage(Texture avatarTex)
    {
        this.avatarTex = avatarTex;
        Publish();
    }
}
