/*
 * Checks what the app leaves on disk and in its reports. The tests write or damage files in the
 * run's folder, restart the app where needed, and look at what it reads back. Redaction is tested
 * apart from that, on plain text.
 */
using Vesk.App.Account;
using Vesk.App.Framework;
using Vesk.App.Api;
using Vesk.App.Tests.Framework;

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
            // File modes exist only on Unix, where the owner alone may read and write.
            if (!OperatingSystem.IsWindows())
                Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(file));
        }

        // With the key file and one of the two secrets files damaged, the token must still be
        // found.
        Damage("device/storage.key");
        Damage("secrets.bin");
        Assert.Equal("the-session-token", UserManager.StoredToken);
        // Once both secrets files are damaged, the token is empty and nothing is thrown.
        Damage("secrets.bin");
        Damage("secrets.bin.copy");
        Assert.Equal("", UserManager.StoredToken);

        void Damage(string name) => File.WriteAllText(Path.Combine(Folder, name), "damage");
    }

    [Fact]
    public void What_a_killed_run_left_half_written_goes_and_its_log_stays()
    {
        AppLog.Info("before the crash");
        File.WriteAllText(Path.Combine(Folder, "film.part-joined"), "half");
        Restart();
        AppLog.Info("after it");

        Assert.False(File.Exists(Path.Combine(Folder, "film.part-joined")));
        // The restart has moved the earlier log to app.1.log, and app.log begins anew.
        Assert.Contains("before the crash", File.ReadAllText(Path.Combine(Folder, "app.1.log")));
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(Path.Combine(Folder, "app.log")));
    }

    /// <summary>
    /// A query ends at the semicolon, a question mark in ordinary text stays, and a token cut off
    /// before its closing quote is masked all the same.
    /// </summary>
    [Theory]
    [InlineData("http://h/user/profile?token=abc&x=1;{\"code\":\"26002\"}", "http://h/user/profile;{\"code\":\"26002\"}")]
    [InlineData("""{"lodId": "ab","userToken":"cd","q":"why? no"}""", """{"lodId": "…","userToken":"…","q":"why? no"}""")]
    [InlineData("{\"url\":\"http://h/v.mp4?sign=s\",\"token\":\"cut off", "{\"url\":\"http://h/v.mp4\",\"token\":\"…\"")]
    public void Secrets_and_queries_are_taken_out_of_reports(string text, string reported) =>
        Assert.Equal(reported, Redaction.Apply(text));
}
