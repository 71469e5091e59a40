/*
 * Opens the mailbox, collects rewards from both of its boxes, follows letters to other screens and
 * checks the sorting of the list. The first three tests work through the screen; the last calls
 * AnnouncementPanel.SortData directly on letters made by hand.
 */
using Vesk.App.Account;
using Vesk.App.Social;

namespace Vesk.Journeys;

public sealed class MailJourneys : Journey
{
    static VeskUser Me => VeskApplication.instance.userManager.me!;

    [Fact]
    public void A_reward_is_collected_once_in_whichever_box()
    {
        Do("include home", "tap \"邮件\"", "wait AnnouncementPanel", "run 1", "see \"欢迎你\"");
        Do("tap ReceiveCoinButton", "wait \"已经到账\"", "tap \"确定\"", "run 1", "see \"已领取\"");
        Assert.Equal(20, Me.PickCoin);

        Do("tap NextButton", "run 1", "tap copyToText", "run 0.5", "see \"已复制\"", "tap Close", "run 1");
        // One event is set back to unread by hand, so that the Unread mark has something to show
        // and the visit to its tab something to clear.
        App.Act(() => Me.allEvents.allNoReadEvents[0].isRead = false);
        Do("tap AllMail", "run 1", "see \"都看完\"", "tap EventPlanningToggle", "run 1", "wait Unread", "tap Close", "run 1");
        Do("tap AllMail", "run 1", "tap EventPlanningToggle", "run 1", "gone Unread",
            "tap Collect", "wait \"饼干已经到账\"", "tap \"确定\"", "run 1");
        // The coins stay at 20 although the box was opened again, and the biscuits from the events
        // come on top as a separate balance.
        Assert.Equal(20, Me.PickCoin);
        Assert.Equal(5, Me.BiscuitsCoin);

        Do("stop", "start", "wait TopPanel", "run 2",
            "tap \"邮件\"", "wait AnnouncementPanel", "run 1", "see \"欢迎你\"", "see \"已领取\"");
    }

    [Fact]
    public void A_letter_leads_to_the_profile()
    {
        Do("include home", "tap \"邮件\"", "wait AnnouncementPanel", "run 1");
        Do("tap NextButton", "run 1", "tap NextButton", "run 1", "tap NextButton", "run 1");
        Do("tap jumpBtn", "wait ProfilePanel", "run 1", "tap _BackButton", "wait TopPanel");
    }

    [Fact]
    public void A_letter_in_the_song_book_leads_back_up_to_the_show()
    {
        Do("include home", "tap Play", "wait SongBookMapPanel", "run 3",
            "drag 1500,500 300,500 0.3", "run 2", "wheel 960,600 -20", "run 1");
        // The show has been scrolled out of view, so its appearance at the end can only come from
        // the letter's button.
        Assert.False(App.Shows("Shows/Show"));
        Do("tap \"邮件\"", "wait AnnouncementPanel", "run 1", "tap NextButton", "run 1",
            "tap NextButton", "run 1", "tap jumpBtn", "run 2", "wait Shows/Show");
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
        // The day is cut from the date, so 2020-07-10 gives 10; the unreadable date stays a
        // question mark.
        string[] Days() => [.. mails.Select(mail => mail.created.Length > 1 ? mail.created[8..10] : "?")];

        AnnouncementPanel.SortData(mails);
        // With all letters read, the order stays as it was.
        Assert.Equal(["10", "?", "12", "11"], Days());
        mails[0].isRead = false;
        AnnouncementPanel.SortData(mails);
        // One unread letter is enough to sort the whole list: newest first, the unreadable date
        // last. The unread one from the 10th is third, so being unread gives it no precedence.
        Assert.Equal(["12", "11", "10", "?"], Days());
    }
}
