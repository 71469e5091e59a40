using System.Globalization;

namespace Vesk.App.Framework;

/// <summary>Small named values that outlive the run; every change is on the disk when the call returns.</summary>
[Scriptable]
public static class StoredSettings
{
    static SettingsFile Store => Stage.Current.Shared<SettingsFile>();

    public static bool HasKey(string key) => Store.Values.Has(key);

    public static string GetString(string key, string fallback = "") => HasKey(key) ? Store.Values[key].Text : fallback;

    public static int GetInt(string key, int fallback = 0) =>
        int.TryParse(GetString(key), CultureInfo.InvariantCulture, out var value) ? value : fallback;

    public static float GetFloat(string key, float fallback = 0) =>
        float.TryParse(GetString(key), CultureInfo.InvariantCulture, out var value) ? value : fallback;

    public static void SetString(string key, string? value) => Set(key, value ?? "");

    public static void SetInt(string key, int value) => Set(key, value);

    public static void DeleteKey(string key)
    {
        if (Store.Values.Remove(key))
            Store.Save();
    }

    /// <summary>Deletes all whose names begin with one of these.</summary>
    public static void DeleteKeys(params string[] beginnings)
    {
        foreach (var (key, _) in Store.Values.Members.ToList())
        {
            if (Array.Exists(beginnings, key.StartsWith))
                DeleteKey(key);
        }
    }

    static void Set(string key, JsonTree value)
    {
        if (Store.Values[key].ToString() == value.ToString())
            return;
        Store.Values[key] = value;
        Store.Save();
    }

    sealed class SettingsFile
    {
        readonly string[] copies = [.. new[] { "settings.json", "settings.json.copy" }
            .Select(name => Path.Combine(UConfig.DataFolder, name))];

        public SettingsFile() => Values = copies.Select(copy => JsonTree.Parse(AtomicFile.TryRead(copy)))
            .FirstOrDefault(stored => stored.IsObject, new JsonTree());

        public JsonTree Values { get; }

        public void Save() => Array.ForEach(copies, copy => AtomicFile.TryWrite(copy, Values.ToString()));
    }
}
