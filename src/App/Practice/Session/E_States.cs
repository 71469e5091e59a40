namespace Vesk.App.Practice;

/// <summary>Where the run of a song stands.</summary>
public enum E_States
{
    Downloading = 0,
    Initializing = 1,
    Playing = 2,
    Pause = 3,
    Seeking = 4,
    Ending = 5,
    Stopped = 6,

    /// <summary>The band waits for a note, and the engine goes on listening.</summary>
    Empty = 7,
    CountDown = 8,
}
