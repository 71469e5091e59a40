using System.Globalization;

namespace Vesk.App.Start;

/// <summary>
/// What a lesson shows while it loads: "tip^tip", or with pictures "level1^4^caption#picture^caption", which names
/// a set of pictures and the seconds for each.
/// </summary>
public sealed record LoadingTips(string[] Tips, string? PictureSet, float Seconds)
{
    public const float TextSeconds = 3;

    public static LoadingTips None { get; } = new([], null, TextSeconds);

    public static LoadingTips Parse(string? description)
    {
        if (string.IsNullOrEmpty(description))
            return None;
        var parts = description.Split('^');
        if (parts[0].Trim() is not ['l', 'e', 'v', 'e', 'l', _] set)
            return None with { Tips = parts };
        var isNumber = float.TryParse(parts.ElementAtOrDefault(1), CultureInfo.InvariantCulture, out var seconds);
        return new LoadingTips([.. parts.Skip(2)], set, isNumber && float.IsFinite(seconds) ? seconds : TextSeconds);
    }

    /// <summary>The picture of this set, else the common one of that name, which may come with the app, else null.</summary>
    public string? FindPicture(string name) =>
        new[] { $"{PictureSet}-{name.Trim()}.png", $"{name.Trim()}.png" }
            .Select(file => Path.Combine(UConfig.DataFolder, file))
            .FirstOrDefault(file => Texture.Decode(AtomicFile.TryReadBytes(file)) is not null) ?? Unpack(name.Trim());

    static string? Unpack(string name)
    {
        var file = Path.Combine(UConfig.DataFolder, $"{name}.png");
        var picture = Resources.Load<Texture>($"LoadingTips/{name}");
        return picture is not null && AtomicFile.TryWrite(file, picture.ToPng()) ? file : null;
    }
}
