using System.Collections;
using System.Text;

namespace Vesk.App.Framework;

public sealed partial class HotUpdater
{
    /// <summary>
    /// Compares the server's content list with the local one, and downloads what differs, one file after another.
    /// </summary>
    public sealed class Updater : Component
    {
        const float RetryDelay = 2;
        const int BatchBytes = 2_000_000;
        const int BatchFiles = 5;
        const int ReportedListLength = 500;

        HotUpdater updateParam = new();
        Downloader downloader = new();
        List<BundleDes> localFilesList = [];
        long downloadedSize;
        long totalSize;
        string? lastError;
        double nextResumeTime;

        public static Updater GetInstance() =>
            Stage.Current.Live<Updater>() ?? Stage.Current.Root.AddChild("_Updater").Add<Updater>();

        public static string Format2FileList(JsonTree files) => new JsonTree { ["files"] = files }.ToString();

        public static string Format2FileList(List<BundleDes> files) =>
            Format2FileList(JsonTree.NewArray(files.Select(entry => entry.getJsonNode())));

        public void CheckUpdate(HotUpdater request)
        {
            StopAllRoutines();
            downloader.Abort();
            updateParam = request;
            downloader = new Downloader();
            lastError = null;
            downloadedSize = 0;
            totalSize = 0;
            nextResumeTime = 0;
            StartRoutine(Run());
        }

        public void ResumeUpdate(float delay)
        {
            if (Clock.Time < nextResumeTime || lastError is null)
                return;
            nextResumeTime = Clock.Time + delay;
            Logger.Log("debug", "HotUpdater.ResumeUdpate");
            StartRoutine(Retry(delay));
        }

        protected override void OnDestroy() => downloader.Abort();

        static void Hint(string text, bool show = true) => LoginPanel.GetInstance()?.SetHotUpdateHint(show, text);

        static int Narrowed(long size) => (int)Math.Min(size, int.MaxValue);

        IEnumerator Run()
        {
            Hint("下载远程CDN文件列表");
            Logger.Log("debug", $"download:{updateParam.server}/{UConfig.FileList}");
            yield return Download($"/{UConfig.FileList}", FaultOfList, onWaiting: null);
            var text = downloader.GetWWW().Text;
            CrashReport.Post($"fileList的内容为：{text[..Math.Min(text.Length, ReportedListLength)]}");
            Hint("正在解析远程CDN文件列表");
            var remote = IOTools.ParseFiles(text, updateParam.modules);

            Hint("正在读取本地CDN文件列表");
            var localText = "";
            yield return ResLoader.PriorityLoadFileList(read => localText = read);
            Hint("正在解析本地CDN文件列表");
            var local = IOTools.ParseFiles(localText);
            localFilesList = [.. local.Select(entry => new BundleDes(entry))];

            Hint("正在比对文件列表");
            var listed = IOTools.FindNewOrUpdated(local, remote).Select(entry => new BundleDes(entry)).Where(StaysInFolder);
            var checking = Stage.Background(() => listed.ToLookup(IsThere));
            yield return checking;
            var there = checking.Result[true].ToList();
            var wanted = checking.Result[false].ToList();
            there.ForEach(Record);
            Hint("比对文件列表完成");
            Hint("", show: false);
            AppLog.Info($"newOrUpdatedCount:{wanted.Count}");
            totalSize = wanted.Sum(entry => entry.Size);
            updateParam.onTotalSize?.Invoke(Narrowed(totalSize));

            if (wanted.Count > 0)
                yield return DownloadAll(wanted);
            else
                AtomicFile.TryWrite(UConfig.FileList_PersistentPath, Format2FileList(localFilesList));
            ResLoader.ParseAtlas(localFilesList);
            updateParam.onComplete?.Invoke();
        }

        IEnumerator DownloadAll(List<BundleDes> wanted)
        {
            var batchBytes = 0L;
            var batchFiles = 0;
            foreach (var entry in wanted)
            {
                var path = entry.getPath();
                updateParam.onStartOne?.Invoke(path);
                AppLog.Info($"ab:{path}");
                yield return Download(path, web => entry.Accepts(web.Bytes) ? null : $"{path} arrived damaged", ReportProgress);
                var bytes = downloader.GetWWW().Bytes;
                downloadedSize += bytes.Length;
                yield return WriteFile(ResLoader.GetPersistentPathForBundle(path), bytes);
                ResLoader.Renew(path);
                Record(entry);
                batchBytes += bytes.Length;
                batchFiles++;
                if (batchBytes <= BatchBytes && batchFiles <= BatchFiles)
                    continue;
                yield return WriteList();
                batchBytes = 0;
                batchFiles = 0;
            }
            yield return WriteList();
        }

        /// <summary>
        /// Ends only with a download that <paramref name="findFault"/> has nothing against; failures are retried.
        /// </summary>
        IEnumerator Download(string path, Func<WebRequest, string?> findFault, Action? onWaiting)
        {
            downloader.Start(updateParam.server + path);
            for (; ; )
            {
                yield return null;
                if (lastError is not null)
                    continue;
                if ((downloader.isFinished ? findFault(downloader.GetWWW()) : downloader.GetWWW().Error) is { Length: > 0 } error)
                {
                    ReportFailure(error);
                    continue;
                }
                onWaiting?.Invoke();
                if (downloader.isFinished)
                    yield break;
            }
        }

        static string? FaultOfList(WebRequest web)
        {
            if (IOTools.ParseFiles(web.Text).Exists)
                return null;
            Hint("远程CDN文件列表为空");
            return "The content list is empty";
        }

        static bool StaysInFolder(BundleDes entry)
        {
            if (IOTools.CombineWithin(UConfig.BundlesFolder, entry.getPath()) is not null)
                return true;
            AppLog.Warn($"The content list names {entry.getPath()}, which lies outside the content folder.");
            return false;
        }

        // The local list may be older than the files, or have been lost.
        static bool IsThere(BundleDes entry) =>
            new[] { ResLoader.GetPersistentPathForBundle(entry.getPath()), ResLoader.GetStreamingPathForBundle(entry.getPath()) }
                .FirstOrDefault(File.Exists) is { } path && AtomicFile.TryReadBytes(path) is { } content && entry.Proves(content);

        void ReportProgress()
        {
            var downloaded = downloadedSize + (long)downloader.GetDownloaded();
            updateParam.onDownloadedSize?.Invoke(Narrowed(downloaded));
            updateParam.onProgress?.Invoke(totalSize > 0 ? Math.Clamp((float)downloaded / totalSize, 0, 1) : 1);
        }

        void ReportFailure(string error)
        {
            lastError = error;
            updateParam.onNetFail?.Invoke(error);
            ResumeUpdate(RetryDelay);
        }

        IEnumerator Retry(float delay)
        {
            yield return Wait.Seconds(delay);
            lastError = null;
            nextResumeTime = 0;
            downloader.Redownload();
        }

        void Record(BundleDes entry)
        {
            var index = localFilesList.FindIndex(local => local.getPath() == entry.getPath());
            if (index >= 0)
                localFilesList[index] = entry;
            else
                localFilesList.Add(entry);
        }

        IEnumerator WriteList() =>
            WriteFile(UConfig.FileList_PersistentPath, Encoding.UTF8.GetBytes(Format2FileList(localFilesList)));

        IEnumerator WriteFile(string path, byte[] bytes)
        {
            var writing = Stage.Background(() =>
            {
                AtomicFile.Write(path, bytes);
                return path;
            });
            yield return writing;
            if (writing.Error is not { } failure)
                yield break;
            StopAllRoutines();
            updateParam.onWriteFileException?.Invoke(failure);
            // The run ends here: a stopped routine is not resumed.
            yield return null;
        }
    }
}
