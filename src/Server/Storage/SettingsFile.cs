/*
 * Serves the settings from settings.json, parsing it again only when its time or length differs
 * from the last read.
 */
using System.Text.Json;

namespace Vesk.Server;

/// <summary>
/// settings.json in the data folder. An operator's change counts at once; one that can't be read leaves the last good settings.
/// </summary>
sealed class SettingsFile
{
    static readonly JsonSerializerOptions Json = new(JsonSerializerOptions.Web) { RespectNullableAnnotations = true };

    readonly FileInfo file;
    readonly ServerLog log;
    readonly Lock gate = new();
    Settings good = new();
    (DateTime Written, long Length) read;

    public SettingsFile(string dataFolder, ServerLog log)
    {
        this.log = log;
        file = new FileInfo(Path.Combine(dataFolder, "settings.json"));
        // Goes through an element made with Json, because WriteJson has options of its own and
        // would write other property names.
        if (!file.Exists)
            OwnerOnly.WriteJson(file.FullName, JsonSerializer.SerializeToElement(good, Json));
    }

    public Settings Read()
    {
        lock (gate)
        {
            // FileInfo caches time and length; without this, later changes would go unseen.
            file.Refresh();
            if (!file.Exists)
                return good;

            var state = (file.LastWriteTimeUtc, file.Length);
            if (state != read)
            {
                // Noted before parsing, so that a file with a mistake is logged once and not at
                // every call.
                read = state;
                TakeOver();
            }

            return good;
        }
    }

    void TakeOver()
    {
        try
        {
            good = JsonSerializer.Deserialize<Settings>(File.ReadAllText(file.FullName), Json) ?? new Settings();
        }
        catch (JsonException error)
        {
            var mistake = error.Message.Split(" Path: ")[0];
            log.Write($"Line {error.LineNumber + 1} of {file.Name} is wrong, so the settings stay as they were: {mistake}");
        }
    }
}
