using Vesk.App.Learning;
using Vesk.App.Practice;
using Vesk.App.Social;

namespace Vesk.App.Account;

/// <summary>What this installation holds of a learner beside the server's data.</summary>
static class LearnerTraces
{
    /// <summary>Logs, invitation codes and the last picture for friends don't tell whose they are, so all of them go.</summary>
    public static void Delete(string learner, List<string> socialAccounts)
    {
        Outbox.Instance.Drop(learner);
        PlayRecordValue.DeleteAllOf(learner);
        MapNews.DeleteAllOf(learner);
        LatencyMeasureUtils.DeletePowersOf(learner);
        SocialAccount.Forget(socialAccounts);
        SmsPauses.Current.EndAll();
        DeleteFiles(ShareSdk.Folder, $"*-{learner}.*");
        DeleteFiles(DownLoadQRCode.Folder);
        DeleteFiles(UConfig.DataFolder, "ScreenShot.*");
        DeleteFiles(UConfig.DataFolder, "ScreenRecording.*");
        DeleteFiles(ReportFile.Folder);
        AppLog.Current.Clear();
    }

    static void DeleteFiles(string folder, string pattern = "*")
    {
        if (Directory.Exists(folder))
            Array.ForEach(Directory.GetFiles(folder, pattern, SearchOption.AllDirectories), file => AtomicFile.TryDelete(file));
    }
}
