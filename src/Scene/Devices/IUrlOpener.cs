namespace Vesk.Scene;

/// <summary>Hands an address to the browser, or to whichever program the system has for it.</summary>
public interface IUrlOpener
{
    /// <summary>False when nothing could be started for it.</summary>
    bool Open(string url);
}
