namespace Vesk.Server;

/// <summary>
/// Room on the disk that the data file gets when there is no other left, so that learners can go on for a while.
/// </summary>
sealed class DiskReserve(string dataFolder)
{
    const int Size = 2 << 20;

    readonly string path = Path.Combine(dataFolder, "reserve");

    public void Fill()
    {
        if (new FileInfo(path) is { Exists: true, Length: Size })
            return;

        try
        {
            File.WriteAllBytes(path, new byte[Size]);
        }
        catch (IOException)
        {
            // What the disk still had is in it now.
        }
    }

    /// <summary>Returns whether there was any left.</summary>
    public bool Release()
    {
        var isFilled = File.Exists(path);
        File.Delete(path);
        return isFilled;
    }
}
