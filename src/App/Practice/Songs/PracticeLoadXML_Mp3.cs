/*
 * Downloads a test song's score or track, keeps it in a public field and stores a copy under the
 * save path. Both loaders share Fetch, which calls onFinish only after a download without error.
 */
using System.Collections;
using Vesk.App.Notation;

namespace Vesk.App.Practice;

/// <summary>Fetches a plain score and track from the test server, for those who write songs.</summary>
public sealed class PracticeLoadXML_Mp3 : Component
{
    public string textFile = "";
    public byte[] bytes = [];

    public IEnumerator LoadXmlFromServer(string serverPath, string xmlName, string savePath, Action onFinish) =>
        Fetch(serverPath + xmlName, savePath + xmlName, file => textFile = MusicXML.Decode(file), onFinish);

    public IEnumerator LoadMp3FromServer(string serverPath, string mp3Name, string savePath, Action onFinish) =>
        Fetch(serverPath + mp3Name, savePath + mp3Name, file => bytes = file, onFinish);

    static IEnumerator Fetch(string url, string path, Action<byte[]> keep, Action onFinish)
    {
        var web = WebRequest.Get(url);
        yield return web;
        if (web.Error != null)
        {
            AppLog.Warn($"加载未完成 ==================== {web.Error}");
            yield break;
        }
        // The field must be filled before onFinish runs, because the callbacks that SongFiles
        // passes read textFile or bytes from there.
        keep(web.Bytes);
        AtomicFile.TryWrite(path, web.Bytes);
        onFinish();
    }
}
