using Vesk.App.Notation;

namespace Vesk.App.Practice;

/// <summary>A finger's dot or bar in a chord diagram.</summary>
public sealed class ChordPoint : Component
{
    /// <summary>0 is the highest string.</summary>
    public int _string { get; private set; }

    /// <summary>The fret + 1, as in the score's frame.</summary>
    public int _fret { get; private set; }

    /// <summary>0 is the index finger, -1 unknown.</summary>
    public int finger { get; private set; }

    public void Init(int _string, int _fret, int finger, float size)
    {
        this._string = _string;
        this._fret = _fret;
        this.finger = finger;
        Node.SizeDelta = new Vector2(size);
        Node.Require<Image>().Color = VeskTools.FingerColor(Math.Max(0, finger));
    }
}
