namespace Vesk.App.Social;

/// <summary>A figure of the profile page. Its name is part of the key under which the device keeps what was last seen.</summary>
public enum ProfileDataType
{
    PracticeTimeDay = 1,
    PracticeTimeWeek = 2,
    PracticeTimeAll = 3,
    MusicCellDay = 4,
    MusicCellWeek = 5,
    MusicCellAll = 6,
}
