/*
 * Tries the developer short cuts by setting keys of UConfig.Config or calling the developer
 * methods directly, then checks that the outcome equals that of the ordinary way. Settings are
 * written before the step that is to use them. App.Act carries out calls into the app, and App.Run
 * lets time pass so that replies can arrive before the checks.
 */
using Vesk.App.Learning;
using Vesk.App.Account;
using Vesk.App.Api;

namespace Vesk.Journeys;

/// <summary>The short cuts that the configuration opens for developers.</summary>
public sealed class DeveloperJourneys : Journey
{
    [Fact]
    public void The_test_pass_finishes_a_song_without_playing_it_here_and_on_the_server()
    {
        Do("include home", "advance 0 1");
        App.SelectLesson(0, 1);
        var replies = 0;
        // The callback counts instead of setting a flag, so a reply that came twice would be
        // noticed.
        App.Act(() => App.Playground.LoadLesson_dev(() => replies++));
        App.Run(1);
        Assert.Equal(1, replies);
        Assert.True(App.Playground.GetLessonState(MapName.StudyMap, 0, 2)!.isEnabled);

        // The lesson is looked at a second time after being selected, so the opening must outlast
        // the app's first, local answer.
        App.SelectLesson(0, 2);
        Assert.True(App.Playground.GetLessonState()!.isEnabled);
    }

    [Fact]
    public void The_fast_pass_masks_the_screen_until_its_video_has_been_reported()
    {
        Do("include home", "expect \"/video/\"");
        UConfig.Config["DebugMode"] = true;
        App.OpenCourse(0);
        Do("wait StudyCoursePanel", "run 2", "tap FastPass");
        // The mask must be up straight after the tap and gone once the report is through, when the
        // next lesson is open as well.
        Assert.True(CanvasManager.instance.uiMask.IsActive());

        App.Run(2);
        Assert.False(CanvasManager.instance.uiMask.IsActive());
        Assert.True(App.Playground.GetLessonState(MapName.StudyMap, 0, 1)!.isEnabled);
    }

    [Theory]
    [InlineData("tap input_phoneNum", "type \"007\"", "tap PhoneLogin")]
    [InlineData("key Space")]
    public void A_configured_token_signs_in_without_a_code(params string[] steps)
    {
        App.ReachHome();
        // The first sign-in serves to obtain a real user and token. The user is then logged out,
        // and the terms accepted again, before the short cut is tried.
        var tester = App.WaitSignedIn();
        App.Act(UserManager.Instance!.LogOutReset);
        App.AcceptTerms();
        // Only the row with the Space key gets the tester's token here, so the row with the phone
        // number has to find it in TestAccounts under "007".
        UConfig.Config["DeveloperToken"] = steps[0] == "key Space" ? tester.quorvaneToken : "";
        UConfig.Config["TestAccounts"] = JsonTree.NewArray(new JsonTree { ["phone"] = "007", ["token"] = tester.quorvaneToken });

        Do(steps);
        Assert.Equal(tester.id, App.WaitSignedIn().id);
    }

    [Fact]
    public void The_trial_upload_sends_the_picture_in_the_data_folder()
    {
        App.ReachHome();
        var before = App.WaitSignedIn().avatarUrl;
        UConfig.Config["DebugUserId"] = App.WaitSignedIn().id;
        // The picture must exist before TestUploadImage is called. A blank texture of 32 by 32
        // will do, since only the change of address is checked.
        File.WriteAllBytes(Path.Combine(UConfig.DataFolder, "AvatarTest.jpeg"), new Texture(32, 32).ToJPG(80));

        App.Act(LogViewer.Create);
        App.Act(App.Stage.Live<DebugOverlay>()!.TestUploadImage);
        App.Run(1);
        // The profile is fetched again because the new address is read from the signed-in user.
        App.Act(() => UserManager.Instance!.RefreshUserProfile());
        App.Run(1);
        Assert.NotEqual(before, App.WaitSignedIn().avatarUrl);
    }
}
