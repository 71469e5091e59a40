using Vesk.App.Account;
using Vesk.App.Framework;
using Vesk.App.Api;
using Vesk.App.Start;
using Vesk.App.Tests.Framework;
using Vesk.Protocol;
using Vesk.Scene;

namespace Vesk.App.Tests.Api;

public sealed class SecretsTests : BareRun
{
    [Fact]
    public void Stored_secrets_survive_a_restart_unreadable_for_others()
    {
        UserManager.StoredToken = "the-session-token";
        Restart();
        Assert.Equal("the-session-token", UserManager.StoredToken);

        foreach (var file in Directory.GetFiles(Folder, "*", SearchOption.AllDirectories))
        {
            Assert.DoesNotContain("the-session-token", File.ReadAllText(file));
            if (!OperatingSystem.IsWindows())
                Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(file));
        }

        Damage("device/storage.key");
        Damage("secrets.bin");
        Assert.Equal("the-session-token", UserManager.StoredToken);
        Damage("secrets.bin");
        Damage("secrets.bin.copy");
        Assert.Equal("", UserManager.StoredToken);

        void Damage(string name) => File.WriteAllText(Path.Combine(Folder, name), "damage");
    }

    [Theory]
    [InlineData("here", true, "here")]
    [InlineData("here", false, "here")]
    [InlineData("elsewhere", true, "elsewhere")]
    [InlineData("elsewhere", false, "")]
    [InlineData("elsewhere here", true, "here")]
    [InlineData("here elsewhere", true, "here")]
    [InlineData("data here", true, "here")]
    public void A_data_folder_of_an_earlier_version_gets_the_ids_with_which_it_was_used(string homes, bool hasCopies, string expected)
    {
        Use("usual here", "here");
        Use("usual elsewhere", "elsewhere");
        foreach (var home in homes.Split(' '))
            Use("data", home);
        if (!hasCopies)
            Array.ForEach(Directory.GetFiles(Path.Combine(Folder, "data", "server")), File.Delete);

        for (var start = 0; start < 2; start++)
        {
            Begin("data", "data", former: "here");
            Assert.Equal(expected, ProtectedStorage.Device.Get("id"));
        }

        void Use(string data, string home)
        {
            Begin(data, home);
            ProtectedStorage.Device.Set("id", home);
            UserManager.StoredToken = home;
        }

        void Begin(string data, string home, string? former = null)
        {
            _ = new Stage();
            VeskApp.Prepare(new LaunchOptions("", Path.Combine(Folder, data, "app"))
            {
                DeviceFolder = Path.Combine(Folder, home, "device"),
                FormerDeviceFolder = former is null ? null : Path.Combine(Folder, former, "device"),
                LocalServer = new ServerDoor(Path.Combine(Folder, data, "server")),
            });
        }
    }

    [Fact]
    public void What_a_killed_run_left_half_written_goes_and_its_log_stays()
    {
        AppLog.Info("before the crash");
        File.WriteAllText(Path.Combine(Folder, "film.part-joined"), "half");
        Restart();
        AppLog.Info("after it");

        Assert.False(File.Exists(Path.Combine(Folder, "film.part-joined")));
        Assert.Contains("before the crash", File.ReadAllText(Path.Combine(Folder, "app.1.log")));
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(Path.Combine(Folder, "app.log")));
    }

    [Theory]
    [InlineData("http://h/user/profile?token=abc&x=1;{\"code\":\"26002\"}", "http://h/user/profile;{\"code\":\"26002\"}")]
    [InlineData("""{"lodId": "ab","userToken":"cd","q":"why? no"}""", """{"lodId": "…","userToken":"…","q":"why? no"}""")]
    [InlineData("{\"url\":\"http://h/v.mp4?sign=s\",\"token\":\"cut off", "{\"url\":\"http://h/v.mp4\",\"token\":\"…\"")]
    public void Secrets_and_queries_are_taken_out_of_reports(string text, string reported) =>
        Assert.Equal(reported, Redaction.Apply(text));
}
