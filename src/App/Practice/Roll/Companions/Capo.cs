namespace Vesk.App.Practice;

/// <summary>The sign that tells on which fret the capo goes.</summary>
public sealed class Capo : Component
{
    public void SetCapo(int capoNum) => Node.Require<Text>("_capoNum").Value = $"{capoNum}";
}
