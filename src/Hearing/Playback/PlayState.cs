namespace Vesk.Hearing;

public enum PlayState
{
    /// <summary>Silent; the clock stands, and so do the windows of open requests.</summary>
    Stopped,
    Playing,

    /// <summary>Silent; the clock stands, and a right note counts as on time whenever it comes.</summary>
    Held,
}
