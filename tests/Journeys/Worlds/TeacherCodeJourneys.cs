namespace Vesk.Journeys;

public sealed class TeacherCodeJourneys : Journey
{
    [Fact]
    public void The_teachers_id_is_copied_and_the_button_says_so_for_a_moment()
    {
        Do("include home", "open AddTeacherQRPanel", "tap Copy", "see \"已复制\"", "gone \"已复制\" 2");

        Assert.Equal(App.WaitSignedIn().wechat, App.Devices.Text);
        Assert.NotEmpty(App.Devices.Text);
        Do("tap CloseButton", "wait TopPanel");
    }
}
