namespace Vesk.Pack;

/// <summary>An asset in the content folder, and where it goes.</summary>
/// <param name="Path">How templates and aliases name it.</param>
/// <param name="Name">Its name in the archive; a sprite of an atlas is "atlas/sprite".</param>
/// <param name="File">What it is made of: a file, or the folder of an atlas or of a merged text.</param>
sealed record SourceAsset(string Path, string Archive, string Name, AssetKind Kind, string File)
{
    public const string BuiltInFolder = "resources/";

    public bool IsBuiltIn => Archive.StartsWith(BuiltInFolder, StringComparison.Ordinal);

    /// <summary>Parts are only included by other templates and have no archive.</summary>
    public bool IsPart => Archive.StartsWith("parts/", StringComparison.Ordinal);

    public bool IsInAtlas => Name.Contains('/');
}
