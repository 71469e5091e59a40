namespace Vesk.App.Social;

/// <summary>The span of time that a learning record covers.</summary>
public enum TimeType
{
    Day = 0,
    Week = 1,
    All = 2,
}
