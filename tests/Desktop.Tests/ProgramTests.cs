using System.Diagnostics;

namespace Vesk.Desktop.Tests;

public sealed class ProgramTests : IDisposable
{
    static readonly string Program = Path.Combine(AppContext.BaseDirectory, "Vesk.Desktop");

    readonly DirectoryInfo content = Directory.CreateTempSubdirectory("vesk-desktop");

    public void Dispose() => content.Delete(recursive: true);

    [Theory]
    [InlineData("--colour red", true, 2, "usage:")]
    [InlineData("--frames", true, 2, "usage:")]
    [InlineData("--region TW", false, 1, "Config.json is missing")]
    [InlineData("--region TW", true, 1, "There is no display")]
    public void What_cannot_start_ends_with_one_clear_line(string arguments, bool packed, int status, string line)
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Only there can the display be taken away.");
        if (packed)
            File.WriteAllText(Path.Combine(content.FullName, "Config.json"), "{}");
        var folder = content.FullName;
        string[] all = ["--content", folder, "--data", folder, .. arguments.Split(' ')];
        var start = new ProcessStartInfo(Program, all) { RedirectStandardError = true };
        start.Environment.Remove("DISPLAY");
        start.Environment.Remove("WAYLAND_DISPLAY");

        using var process = Process.Start(start)!;
        var said = process.StandardError.ReadToEnd().Trim().Split('\n');
        process.WaitForExit();

        Assert.Contains(line, Assert.Single(said));
        Assert.Equal(status, process.ExitCode);
    }

    [Fact]
    public void The_program_shows_the_app_which_reaches_its_server()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Only there a signal ends it.");
        var folder = content.FullName;
        var start = new ProcessStartInfo(Program, ["--data", folder]) { RedirectStandardOutput = true };
        start.Environment["SDL_VIDEO_DRIVER"] = start.Environment["SDL_AUDIO_DRIVER"] = "dummy";

        // What program and server leave there goes with the folder.
        start.Environment["TMPDIR"] = start.Environment["XDG_RUNTIME_DIR"] = folder;

        using var process = Process.Start(start)!;
        var log = Path.Combine(folder, "app", "app.log");
        var hasMetServer = SpinWait.SpinUntil(
            () => File.Exists(log) && File.ReadAllText(log).Contains("getVersionInfo"), TimeSpan.FromMinutes(2));
        using var end = Process.Start("sh", ["-c", $"kill {process.Id}"]);

        // The server inherits the output, so this also waits for its end.
        process.StandardOutput.ReadToEnd();
        process.WaitForExit();
        Assert.True(hasMetServer);
        Assert.Equal(0, process.ExitCode);
    }

    [Theory]
    [InlineData("LANG=zh_TW.UTF-8", "TW")]
    [InlineData("LANG=zh_Hant_HK", "HK")]
    [InlineData("LANG=zh_MO.UTF-8", "HK")]
    [InlineData("LANG=zh_CN.UTF-8 LC_MONETARY=zh_TW.UTF-8", "CN")]
    [InlineData("LANG=en_US.UTF-8 LC_ADDRESS=zh_TW.UTF-8", "TW")]
    [InlineData("LC_ALL=C.UTF-8 LANG=en_GB.UTF-8 LC_MONETARY=en_HK.UTF-8", "HK")]
    [InlineData("LANG=en_US.UTF-8 LC_TELEPHONE=de_DE.UTF-8", "CN")]
    [InlineData("", "CN")]
    public void The_region_follows_from_the_systems_locale(string environment, string region)
    {
        var variables = environment.Split(' ').Select(entry => entry.Split('=')).ToLookup(entry => entry[0], entry => entry[^1]);

        Assert.Equal(region, SystemRegion.Of(name => variables[name].FirstOrDefault()));
    }

    [Fact]
    public void A_second_start_on_the_same_data_calls_the_first_one()
    {
        using var called = new ManualResetEventSlim();
        using (var first = SingleRun.Begin(content.FullName)!)
        {
            first.Called += called.Set;

            Assert.Null(SingleRun.Begin(content.FullName));
            Assert.True(called.Wait(TimeSpan.FromMinutes(1), TestContext.Current.CancellationToken));
        }

        using var next = SingleRun.Begin(content.FullName);
        Assert.NotNull(next);
    }

    [Fact]
    public void A_folder_that_can_t_be_written_is_no_reason_to_open_no_window()
    {
        var file = Path.Combine(content.FullName, "file");
        File.WriteAllText(file, "");

        using var run = SingleRun.Begin(file);
        Assert.NotNull(run);
    }
}
