namespace Vesk.App.Worlds;

public enum SongMenuType
{
    /// <summary>The songs of one level, on one line.</summary>
    DifficultySongMenu = 0,

    /// <summary>The songs of one theme, on two lines.</summary>
    THEMESongMenu = 1,
}
