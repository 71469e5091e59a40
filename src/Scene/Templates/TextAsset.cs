using System.Text;

namespace Vesk.Scene;

/// <summary>A data file from an archive.</summary>
public sealed class TextAsset(string name, byte[] bytes)
{
    public string Name => name;

    public string Text => field ??= Encoding.UTF8.GetString(bytes).TrimStart('\uFEFF');

    public override string ToString() => name;
}
