namespace Vesk.App.Social;

/// <summary>What a learning record counts.</summary>
public enum DataType
{
    PracticeTime = 0,
    MusicCell = 1,
}
