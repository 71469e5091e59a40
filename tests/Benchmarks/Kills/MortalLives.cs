using System.Diagnostics;
using Vesk.Drive;

namespace Vesk.Benchmarks;

/// <summary>Learners in processes of their own, who are killed at any moment, as are their servers, and begin again.</summary>
sealed class MortalLives(string group, int learners, int leastKills)
{
    const int AppKillsEach = 13;

    /// <summary>Lines after which a learner has looked at all there was.</summary>
    const int LinesAtStart = 6;
    const int MostLines = 40;

    // Milliseconds after which an app that says nothing hangs.
    const int LongestSilence = 180_000;

    /// <summary>Half of the kills come right after something was shown or begun, the others while it goes on.</summary>
    static readonly int[] Moments = [200, 5000];

    public void Run(Report report)
    {
        var memories = new Memory[learners];
        Parallel.For(0, learners, index => memories[index] = Live());
        report.AtLeast($"{group}.apps", learners * AppKillsEach, leastKills);
        report.AtLeast($"{group}.servers", memories.Sum(memory => memory.ServerKills), leastKills);
        report.AtLeast($"{group}.seen-again", memories.Sum(memory => memory.SeenAgain), 300);
        report.AtMost($"{group}.failures", memories.Sum(memory => memory.Failures), 0);
        report.AtMost($"{group}.lost", memories.Sum(memory => memory.Lost), 0);
        report.AtMost($"{group}.doubled", memories.Sum(memory => memory.Doubled), 0);
    }

    Memory Live()
    {
        var folder = Directory.CreateTempSubdirectory("vesk-kills-");
        using (var app = new Driver())
        {
            app.Start(new StartOptions { DataFolder = folder.FullName });
            app.SignIn();
            new Script(app, Console.Error).Run("include learner", "credit 0 20000", "stop");
        }

        var memory = new Memory();
        for (var life = 0; life < AppKillsEach; life++)
            LiveOnce(folder.FullName, memory, Random.Shared.Next(LinesAtStart, MostLines));
        LiveOnce(folder.FullName, memory, LinesAtStart);
        folder.Delete(recursive: true);
        return memory;
    }

    void LiveOnce(string folder, Memory memory, int lines)
    {
        var start = new ProcessStartInfo(Environment.ProcessPath!, [MortalLearner.Argument, group, folder])
        {
            RedirectStandardOutput = true,
        };
        using var learner = Process.Start(start)!;
        using var end = new Timer(_ => learner.Kill(), null, LongestSilence, Timeout.Infinite);
        while (learner.StandardOutput.ReadLine() is { } line)
        {
            memory.Take(line);
            if (--lines < 0)
                continue;
            var moment = Random.Shared.Next(Random.Shared.GetItems(Moments, 1)[0]);
            end.Change(lines > 0 ? LongestSilence : moment, Timeout.Infinite);
        }
        learner.WaitForExit();
        memory.Failures += lines > 0 ? 1 : 0;
    }
}
