namespace Vesk.App.Social;

/// <summary>What the two mail boxes share.</summary>
static class MailReading
{
    /// <summary>Marks the mail as read, here at once and on the server.</summary>
    public static void MarkRead(this AllUnreadAnnouncements mails, int index)
    {
        if (mails.announcements[index].isRead)
            return;
        mails.announcements[index].isRead = true;
        Report(mails.announcements[index]._id);
    }

    /// <summary>Remembers that the learner has what the mail brought.</summary>
    public static void MarkRedeemed(this VeskUser me, string mailId)
    {
        foreach (ref var mail in me.allUnreadAnnouncements.announcements.AsSpan())
            mail.isRedeemed |= mail._id == mailId;
        foreach (ref var item in me.allEvents.allNoReadEvents.AsSpan())
            item.isRedeemed |= item._id == mailId;
    }

    public static void Report(string mailId) =>
        new Http_readOneMail { userId = ServerInterface.getUserId(), mailId = mailId }.Send();
}
