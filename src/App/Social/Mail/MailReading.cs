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

    public static void Report(string mailId) =>
        new Http_readOneMail { userId = ServerInterface.getUserId(), mailId = mailId }.Send();
}
