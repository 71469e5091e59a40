using Vesk.App.Account;
using Vesk.App.Social;

namespace Vesk.Journeys;

public sealed class MailJourneys : Journey
{
    static VeskUser Me => VeskApplication.instance.userManager.me!;

    [Fact]
    public void A_reward_is_collected_once_in_whichever_box()
    {
        Do("include home\ntap \"邮件\"\nwait AnnouncementPanel\nrun 1\nsee \"欢迎你\"");
        Do("tap ReceiveCoinButton\nwait \"已经到账\"\ntap \"确定\"\nrun 1\nsee \"已领取\"");
        Assert.Equal(20, Me.PickCoin);

        Do("tap NextButton\nrun 1\ntap copyToText\nrun 0.5\nsee \"已复制\"\ntap Close\nrun 1");
        App.Act(() => Me.allEvents.allNoReadEvents[0].isRead = false);
        Do("tap AllMail\nrun 1\nsee \"都看完\"\ntap EventPlanningToggle\nrun 1\nwait Unread\ntap Close\nrun 1");
        Do("tap AllMail\nrun 1\ntap EventPlanningToggle\nrun 1\ngone Unread\ntap Collect\nwait \"饼干已经到账\"\ntap \"确定\"\nrun 1");
        Assert.Equal((20, 5), (Me.PickCoin, Me.BiscuitsCoin));

        Do("stop\nstart\nwait TopPanel\nrun 2\ntap \"邮件\"\nwait AnnouncementPanel\nrun 1\nsee \"欢迎你\"\nsee \"已领取\"");
    }

    [Fact]
    public void A_letter_leads_to_the_profile()
    {
        Do("include home\ntap \"邮件\"\nwait AnnouncementPanel\nrun 1");
        Do("tap NextButton\nrun 1\ntap NextButton\nrun 1\ntap NextButton\nrun 1");
        Do("tap jumpBtn\nwait ProfilePanel\nrun 1\ntap _BackButton\nwait TopPanel");
    }

    [Fact]
    public void A_letter_in_the_song_book_leads_back_up_to_the_show()
    {
        Do("include home\ntap Play\nwait SongBookMapPanel\nrun 3\ndrag 1500,500 300,500 0.3\nrun 2\nwheel 960,600 -20\nrun 1");
        Assert.False(App.Shows("Shows/Show"));
        Do("tap \"邮件\"\nwait AnnouncementPanel\nrun 1\ntap NextButton\nrun 1\ntap NextButton\nrun 1\ntap jumpBtn\nrun 2\nwait Shows/Show");
    }

    [Fact]
    public void Letters_are_sorted_only_while_one_is_unread()
    {
        static Announcement ReadMail(string created) => new() { created = created, isRead = true };
        Announcement[] mails =
        [
            ReadMail("2020-07-10T10:00:00.000Z"),
            ReadMail("?"),
            ReadMail("2020-07-12T10:00:00.000Z"),
            ReadMail("2020-07-11T10:00:00.000Z"),
        ];
        string[] Days() => [.. mails.Select(mail => mail.created.Length > 1 ? mail.created[8..10] : "?")];

        AnnouncementPanel.SortData(mails);
        Assert.Equal(["10", "?", "12", "11"], Days());
        mails[0].isRead = false;
        AnnouncementPanel.SortData(mails);
        Assert.Equal(["12", "11", "10", "?"], Days());
    }
}
