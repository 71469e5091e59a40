using Vesk.App.Worlds;

namespace Vesk.App.Social;

/// <summary>All mails as notices on a wall, and beside them the events.</summary>
[Scriptable]
public sealed class NewAnnouncementPanel : VeskElement, IDrawScope
{
    const string Indent = "\u00A0\u00A0\u00A0\u00A0\u00A0\u00A0\u00A0\u00A0\u00A0";

    public Toggle announcementToggle = null!;

    AllUnreadAnnouncements allUnreadAnnouncements = new([]);
    int readIndex;

    int Count => allUnreadAnnouncements.announcements.Length;

    public void OnClickLast() => ShowMail(Math.Max(0, readIndex - 1));

    public void OnClickNext() => ShowMail(Math.Min(Count, readIndex + 1));

    public void OnClickClose() => Node.Destroy();

    public void Select()
    {
        Node["AnnouncementRtf"].Active = announcementToggle.IsOn;
        Node["EventPlanningRtf"].Active = !announcementToggle.IsOn;
        if (!announcementToggle.IsOn)
            ReadEvents();
    }

    protected override void OnStart()
    {
        if (app.canvasManager.Contains(VeskPanel.TopPanel))
            TallyoSender.Send_Click("首页-邮件-打开");
        allUnreadAnnouncements = app.userManager.me?.allUnreadAnnouncements ?? allUnreadAnnouncements;
        ShowEvents(app.userManager.me?.allEvents.allNoReadEvents ?? []);
        var unread = Array.FindIndex(allUnreadAnnouncements.announcements, mail => !mail.isRead);
        ShowMail(unread < 0 ? Count : unread);
    }

    // Behind the last notice the wall is empty.
    void ShowMail(int index)
    {
        readIndex = index;
        var isEnd = index == Count;
        Node["NoMailRTF"].Active = isEnd;
        Node["Notice"].Active = !isEnd;
        Node.Require<Button>("LastButton").Interactable = index > 0;
        Node.Require<Button>("NextButton").Interactable = !isEnd;
        var mail = isEnd ? default : allUnreadAnnouncements.announcements[index];
        Node.Require<MailReward>("ReceiveCoinButton").Offer(mail.mailType ?? "", mail._id ?? "", mail.isRedeemed);
        if (isEnd)
            return;
        allUnreadAnnouncements.MarkRead(index);
        Node.Require<Arrival>("Notice").Begin();
        Node.Require<Text>("TitleText").Value = mail.title;
        Node.Require<Text>("ContentText").Value = Indent + mail.payload.Trim();
    }

    void ShowEvents(Events[] events)
    {
        foreach (var (poster, item) in Node["Posters"].CopyFirstChild(events.Length).Zip(events))
        {
            poster.Require<SongCover>("Picture").Show(item.image);
            poster.Require<Text>("Title").Value = item.title;
            poster.Require<Text>("Words").Value = item.payload;
            poster["Unread"].Active = !item.isRead;
            poster.Require<MailReward>("Collect").Offer(item.mailType, item._id, item.isRedeemed);
        }
    }

    void ReadEvents()
    {
        var events = app.userManager.me?.allEvents.allNoReadEvents ?? [];
        for (var i = 0; i < events.Length; i++)
        {
            if (!events[i].isRead)
                MailReading.Report(events[i]._id);
            events[i].isRead = true;
        }
    }
}
