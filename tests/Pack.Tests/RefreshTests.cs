/*
 * Runs the refresh function of tools/setup.sh in a single bash process inside a temporary
 * directory. The script does the work once to have a starting state, then applies the changes in
 * turn and prints what the next refresh does. Changes pile up, so their order matters: the file
 * truncated under tunes is there because of the rename two cases earlier.
 */
using System.Diagnostics;
using Vesk.Server;

namespace Vesk.Pack.Tests;

/// <summary>What ./run and ./drive leave out because nothing has changed.</summary>
public sealed class RefreshTests : IDisposable
{
    readonly string root = Directory.CreateTempSubdirectory("vesk refresh").FullName;

    public void Dispose() => Directory.Delete(root, recursive: true);

    [Fact]
    public void Work_is_left_out_only_while_its_sources_and_what_it_made_are_as_they_were()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Only there the scripts run.");
        (string Change, string Done)[] cases =
        [
            ("true", ""),
            ("cp -p older sources/songs/a", "work"),
            ("touch sources/b", "work"),
            ("mv sources/songs sources/tunes", "work"),
            ("rm build/made/b", "work"),
            ("truncate -s 0 build/made/tunes/a", "work"),
            ("touch sources/b; (work() { false; }; refresh work made sources) || true", "work"),
        ];
        // Written before the source, so that cp -p later gives the source the same text with an
        // earlier time, which refresh has to notice as well.
        AtomicFile.Write(Path.Combine(root, "older"), "text");
        AtomicFile.Write(Path.Combine(root, "sources/songs/a"), "text");
        Directory.CreateDirectory(Path.Combine(root, "tools"));
        File.Copy(Path.Combine(Checkout.Root, "tools/setup.sh"), Path.Combine(root, "tools/setup.sh"));
        // In the last case work is replaced by a failing one inside a subshell. The real function
        // is back for the refresh that follows, which must run because a failed attempt doesn't
        // count as done.
        var script = $$"""
            set -euo pipefail
            . tools/setup.sh
            work() { mkdir -p build/made && cp -r sources/. build/made && echo work; }
            refresh work made sources >/dev/null
            {{string.Join('\n', cases.Select(each => $"{each.Change}\necho \"= $(refresh work made sources)\""))}}
            """;

        using var bash = Process.Start(
            new ProcessStartInfo("bash", ["-c", script]) { WorkingDirectory = root, RedirectStandardOutput = true })!;
        var output = bash.StandardOutput.ReadToEnd();
        bash.WaitForExit();

        // A refresh that does nothing still leaves "= " on its line, so answers and cases stay
        // paired.
        Assert.Equal(cases.Select(each => $"= {each.Done}"), output.TrimEnd('\n').Split('\n'));
    }
}
