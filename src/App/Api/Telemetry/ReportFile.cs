namespace Vesk.App.Api;

/// <summary>A journal in the data folder, one JSON object a line. When it is full it becomes the one older copy.</summary>
static class ReportFile
{
    const long MaxBytes = 1_000_000;

    public static string Folder => Path.Combine(UConfig.DataFolder, "reports");

    public static void Append(string name, JsonTree row)
    {
        row["time"] = Stage.Current.Clock.Now.ToString("s");
        var file = new FileInfo(Path.Combine(Folder, $"{name}.jsonl"));
        var path = file.FullName;
        try
        {
            file.Directory!.Create();
            if (file.Exists && file.Length > MaxBytes)
                file.MoveTo($"{path}.old", overwrite: true);
            File.AppendAllText(path, $"{row}\n");
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            AppLog.Warn($"A report could not be kept: {error.Message}");
        }
    }
}
