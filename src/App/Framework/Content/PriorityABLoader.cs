namespace Vesk.App.Framework;

/// <summary>Reads one archive in the background, the downloaded copy first; a routine can wait for it.</summary>
public sealed class PriorityABLoader : IWaitable
{
    public PriorityABLoader(string name)
    {
        var file = ResLoader.FindDownload(name) ?? ResLoader.GetStreamingPathForBundle(name);
        Stage.Current.Background(() => File.ReadAllBytes(file), reading =>
        {
            IsDone = true;
            assetBundle = ResLoader.OpenArchive(name, file, () => reading.Result);
        });
    }

    public bool IsDone { get; private set; }

    public bool keepWaiting => !IsDone;

    public Archive? assetBundle { get; private set; }
}
