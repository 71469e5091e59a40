namespace Vesk.App.Account;

/// <summary>One day of the weekly sign-in and what it pays.</summary>
public record struct DailyHistory(bool isAttended, int rewardAmount, bool isBiscuit, bool canAttend);

/// <summary>This week's sign-in days, Monday first.</summary>
public sealed class WeeklyHistory
{
    /// <summary>The day on which the server told it, from 1 for Monday, and its date.</summary>
    public int dayOfWeek;
    public DateTime date;

    public readonly DailyHistory[] dailyHistoryArray = new DailyHistory[7];
}
