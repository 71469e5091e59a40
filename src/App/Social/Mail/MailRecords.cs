using System.Globalization;

namespace Vesk.App.Social;

/// <summary>One mail.</summary>
public record struct Announcement(
    string _id, string payload, string title, bool isRead, string mailType, string rewardType, string senderAvatar,
    string mailCategory, string textToCopy, string practiceId, string created, bool isRedeemed)
{
    /// <summary>When it was written; the beginning of time if that can't be read.</summary>
    public readonly DateTimeOffset Time =>
        DateTimeOffset.TryParse(created, CultureInfo.InvariantCulture, out var time) ? time : default;
}

/// <summary>One event that is announced with a picture.</summary>
public record struct Events(
    string _id, string payload, string title, string mailType, string rewardType, string image, bool isRead,
    bool isRedeemed);

/// <summary>The user's mails, read ones included.</summary>
public sealed record AllUnreadAnnouncements(Announcement[] announcements);

/// <summary>The user's events, read ones included.</summary>
public sealed record AllEvents(Events[] allNoReadEvents);
