using System.Globalization;

namespace Vesk.Server;

/// <summary>The sign-in week. A day counts as attended when the ledger has its reward.</summary>
static class AttendanceOperations
{
    const string Cause = "attendance";
    const string CardCause = "monthlyCard";

    public static IEnumerable<Operation> All =>
    [
        Operation.Get("attendance/listWeeklyHistoryByUserId", DescribeWeek),
        Operation.Post("attendance/createOne", Attend),
    ];

    /// <summary>Monday is 1, Sunday 7.</summary>
    static int Weekday(DateOnly day) => day.DayOfWeek == DayOfWeek.Sunday ? 7 : (int)day.DayOfWeek;

    public static DateOnly MondayOf(DateOnly day) => day.AddDays(1 - Weekday(day));

    static string Key(DateOnly day) => day.ToString("O");

    static bool HasAttended(Call call, DateOnly day) => call.Learner.Wallet.Paid(Cause, Key(day)) is not null;

    /// <summary>
    /// Pays the coins that the monthly card of that day adds once the day is signed, which may have been before the purchase.
    /// </summary>
    public static void PayCardExtra(Call call, DateOnly day)
    {
        if (HasAttended(call, day) && HeldCard.On(call, day) is { } held)
        {
            var rest = new Reward(held.Card.SignInExtra - PaidCardExtra(call, day), Reward.PickCoin);
            call.Learner.Wallet.Pay(rest, CardCause, $"{Key(day)}/{held.Tier}");
        }
    }

    static int PaidCardExtra(Call call, DateOnly day) => call.Sql.First<int>(
        $"""
         select sum(amount) from ledger
         where learner = {call.Learner.Id} and cause = {CardCause} and cause_id like {Key(day) + "%"}
         """);

    /// <summary>What a day has paid or would pay, with the coins of the monthly card unless it pays biscuits.</summary>
    static Reward RewardOf(Call call, DateOnly day)
    {
        var paid = call.Learner.Wallet.Paid(Cause, Key(day));
        var reward = paid ?? call.Worlds.Rewards.Week[Weekday(day) - 1];
        var extra = paid is null ? HeldCard.On(call, day)?.Card.SignInExtra ?? 0 : PaidCardExtra(call, day);
        return reward.Currency == Reward.PickCoin ? reward with { Amount = reward.Amount + extra } : reward;
    }

    /// <summary>Today, and yesterday if it was missed and lies in the same week.</summary>
    static bool CanAttend(Call call, DateOnly day) =>
        day <= call.Today && day >= call.Today.AddDays(-1) && day >= MondayOf(call.Today) && !HasAttended(call, day);

    static object DescribeWeek(Call call)
    {
        var year = call.Request.Integer("year", 2000, 3000, ISOWeek.GetYear(call.Today));
        var week = call.Request.Integer("week", 1, 53, ISOWeek.GetWeekOfYear(call.Today));
        var monday = ISOWeek.ToDateOnly(year, week, DayOfWeek.Monday);
        var days = Enumerable.Range(0, 7).Select(monday.AddDays).Select(day => (day, reward: RewardOf(call, day)));
        return new
        {
            dayOfWeek = Weekday(call.Today).Text(),
            weeklyHistory = days.ToDictionary(
                each => each.day.DayOfWeek.ToString().ToLowerInvariant(),
                each => new
                {
                    isAttended = HasAttended(call, each.day).Text(),
                    rewardAmount = each.reward.Amount.Text(),
                    rewardType = each.reward.Currency,
                    canAttend = CanAttend(call, each.day),
                }),
        };
    }

    static object Attend(Call call)
    {
        var day = MondayOf(call.Today).AddDays(call.Request.Integer("weekday", 1, 7, Weekday(call.Today)) - 1);
        if (!CanAttend(call, day))
        {
            throw HasAttended(call, day)
                ? Refusal.AlreadyDone("This day has been signed.")
                : Refusal.BadRequest("This day cannot be signed now.");
        }

        call.Learner.Wallet.Pay(call.Worlds.Rewards.Week[Weekday(day) - 1], Cause, Key(day));
        PayCardExtra(call, day);
        return new { reward = RewardOf(call, day).Amount.Text(), userAssetsInfo = call.Learner.Wallet.Describe(call.World) };
    }
}
