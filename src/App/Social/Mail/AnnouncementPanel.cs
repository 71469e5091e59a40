using Vesk.App.Learning;
using Vesk.App.Worlds;

namespace Vesk.App.Social;

/// <summary>The mail box: one letter at a time.</summary>
public sealed class AnnouncementPanel : Panel
{
    const string PageName = "通知界面";

    static readonly Color keyboardShade = Color.Rgb(0x2D2A29, 0.8f);

    Announcement[] mails = [];
    int readIndex;

    /// <summary>The home screen opened it by itself, and a notification may wait behind it.</summary>
    public static bool isAutoEnteringAnnouncementPanel
    {
        get => Stage.Current.Shared<Visit>().IsAutomatic;
        set => Stage.Current.Shared<Visit>().IsAutomatic = value;
    }

    public override void OnOpen()
    {
        if (GlobalData.IsKeyboard)
            Node.Require<Image>("Shade").Color = keyboardShade;
        Tallyo.PageBegin(PageName);
        if (app.canvasManager.Contains(VeskPanel.TopPanel))
            TallyoSender.Send_Click("首页-邮件-打开");
        mails = app.userManager.me?.allUnreadAnnouncements.announcements ?? [];
        SortData(mails);
        ShowMail(Math.Max(0, Array.FindIndex(mails, mail => !mail.isRead)));
    }

    public override void OnClose() => Tallyo.PageEnd(PageName);

    /// <summary>Newest first, unless all have been read. A mail without a readable time is the oldest.</summary>
    public static void SortData(Announcement[] mails)
    {
        if (!Array.TrueForAll(mails, mail => mail.isRead))
            mails.OrderByDescending(mail => mail.Time).ToArray().CopyTo(mails, 0);
    }

    public void OnClickLast() => ShowMail(readIndex - 1);

    public void OnClickNext() => ShowMail(readIndex + 1);

    public void OnClickClose()
    {
        PopMe();
        if (!isAutoEnteringAnnouncementPanel)
            return;
        isAutoEnteringAnnouncementPanel = false;
        app.CheckWhetherLocateTo();
    }

    void ShowMail(int index)
    {
        if (index < 0 || index >= mails.Length)
            return;
        readIndex = index;
        app.userManager.me!.allUnreadAnnouncements.MarkRead(index);
        var mail = mails[index];
        Node.Require<Text>("MailTitle").Value = mail.title;
        Node.Require<Text>("MailContent").Value = mail.payload.Trim().Replace("\\n", "\n");
        Node.Require<MailReward>("ReceiveCoinButton").Offer(mail.mailType, mail._id, mail.isRedeemed);
        ShowSender(mail);
        DisposeMailCategory(mail);
        SetWay("LastButton", "NoLast", index > 0);
        SetWay("NextButton", "NoNext", index < mails.Length - 1);
        Node.Require<Arrival>("Letter").Begin();
    }

    void SetWay(string button, string end, bool goesOn)
    {
        Node.Require<Button>(button).Interactable = goesOn;
        Node[$"{button}/{end}"].Active = !goesOn;
        Node[$"{button}/More"].Active = goesOn;
    }

    // A letter without a picture comes from whoever wrote the first one.
    void ShowSender(Announcement mail)
    {
        var stamp = Node.Require<RawImage>("cartoonStyleAvatar");
        stamp.Enabled = false;
        var address = mail.senderAvatar != "" ? mail.senderAvatar
            : Array.FindLast(mails, other => other.senderAvatar != "").senderAvatar;
        WebPictures.Load(address ?? "", picture =>
        {
            if (IsDestroyed || picture is null || mails[readIndex]._id != mail._id)
                return;
            stamp.Texture = picture;
            stamp.Enabled = true;
        });
    }

    void DisposeMailCategory(Announcement mail)
    {
        Node["Copy"].Active = Node["jumpBtn"].Active = false;
        switch (mail.mailCategory)
        {
            case "plainTextWithTextToCopy" when mail.textToCopy != "":
                DisposeTextToCopy(mail.textToCopy, mail._id);
                break;
            case "toPlayWorldWithVeskShow" when mail.practiceId != "":
                OfferJump(mail._id, () => GoToVeskShpw(mail.practiceId));
                break;
            case "toProfileWithInvitationForGift":
                OfferJump(mail._id, GoToProfile);
                break;
        }
    }

    void DisposeTextToCopy(string text, string id)
    {
        // Old letters still name a teacher who has gone.
        if (text == UConfig.Config["RetiredAssistantAccount"].Text)
            text = UConfig.Config["AssistantAccount"].Text;
        var line = Node.Require<Text>("copyToText");
        Node["Copy"].Active = true;
        line.Value = $"{StrRes.GetText("300607")}\"{text}\"";
        line.Node.Require<Button>().OnClick.SafeAddListener(() =>
        {
            line.Value = $"{StrRes.GetText("300608")}\"{text}\"";
            PlatformCommunication.GetInstance().Copy2ClipBoard(text);
            TallyoSender.Send_Click(TallyoEventID.Announcement, $"点击「复制文案」/{id}");
        });
    }

    void OfferJump(string id, Action jump)
    {
        Node["jumpBtn"].Active = true;
        Node.Require<Button>("jumpBtn").OnClick.SafeAddListener(() =>
        {
            TallyoSender.Send_Click(TallyoEventID.Announcement, $"点击「立即跳转」/{id}");
            jump();
        });
    }

    void GoToVeskShpw(string practiceId)
    {
        if (SongBookMapPanel.instance is { } songBook)
        {
            songBook.PointOutShow(practiceId);
            PopMe();
        }
        else
        {
            SongBookMapPanel.SelectVeskShowID = practiceId;
            app.playgroundManager.LoadMap(MapName.PlayMap);
        }
    }

    void GoToProfile()
    {
        ProfilePanel.isEnterFormAnnouncement = true;
        app.canvasManager.SwitchPanel(VeskPanel.ProfilePanel);
    }

    sealed class Visit
    {
        public bool IsAutomatic;
    }
}
