using System.Security.Cryptography;

namespace Vesk.Server;

/// <summary>
/// The codes that prove a phone number. Their messages go to the device that first used the number, as to a phone.
/// </summary>
static class SmsCodes
{
    const int MaxTries = 5;

    static readonly TimeSpan Lifetime = TimeSpan.FromMinutes(5);
    static readonly TimeSpan Pause = TimeSpan.FromMinutes(1);
    static readonly Phrase Message = new("你的验证码是 {0}，5 分钟内有效。", "你的驗證碼是 {0}，5 分鐘內有效。");

    /// <summary>
    /// The request's number with its area code, without the 0 that some dial at home or the code that some type once more; null
    /// if no phone can have it.
    /// </summary>
    public static string? NumberOf(Request request)
    {
        var area = (request["areaCode"] ?? "").Trim().TrimStart('+');
        var phone = (request["phone"] ?? "").TrimStart('0');
        var isNumber = area.Length is >= 1 and <= 4 && phone.Length is >= 6 and <= 15 && (area + phone).All(char.IsAsciiDigit);
        var rest = phone.StartsWith(area) ? phone[area.Length..].TrimStart('0') : "";
        return !isNumber ? null
            : IsMobile(area, phone) ? $"+{area} {phone}"
            : IsMobile(area, rest) ? $"+{area} {rest}"
            : null;
    }

    public static void Send(Call call, string number)
    {
        // A code from the future was sent before the clock was put back.
        if (call.Sql.Any($"select 1 from sms_codes where number = {number} and sent > {call.Now - Pause} and sent <= {call.Now}"))
            throw new Refusal(ErrorCodes.TooOften, "A number gets one code a minute.");

        var code = RandomNumberGenerator.GetString("0123456789", 6);
        var text = string.Format(call.Say(Message), code);
        call.Sql.Run($"insert or ignore into phones values ({number}, {DeviceOf(call)})");
        call.Sql.Run(
            $"insert or replace into sms_codes values ({number}, {call.Backend.Keys.Sign(number + code)}, {call.Now}, 0)");
        call.Sql.Run($"delete from sms_messages where number = {number} or time < {call.Now - Lifetime}");
        call.Sql.Run($"insert into sms_messages select device, number, {text}, {call.Now} from phones where number = {number}");
    }

    /// <summary>Checks the request's code, uses it up and returns the number that it proves.</summary>
    public static string Redeem(Call call)
    {
        var number = NumberOf(call.Request) ?? throw Refusal.BadRequest("This is no phone number.");
        var hash = call.Sql.First<string>(
            $"select hash from sms_codes where number = {number} and sent >= {call.Now - Lifetime} and tries < {MaxTries}");
        if (hash is null)
            throw new Refusal(ErrorCodes.SmsCodeExpired, "The code has expired, was used, or was tried too often.");

        if (hash != call.Backend.Keys.Sign(number + call.Request["smsCode"]))
        {
            call.Sql.Run($"update sms_codes set tries = tries + 1 where number = {number}");
            throw new Refusal(ErrorCodes.SmsCodeWrong, "The code is wrong.") { KeepsChanges = true };
        }

        call.Sql.Run($"update sms_codes set tries = {MaxTries} where number = {number}");
        return number;
    }

    public static List<(string Number, string Text, DateTimeOffset Time)> MessagesOfDevice(Call call) =>
        call.Sql.Rows<(string, string, DateTimeOffset)>(
            $"select number, text, time from sms_messages where device = {DeviceOf(call)} order by rowid");

    /// <summary>
    /// Forgets these numbers, and those that were only tried on this device, with their codes and messages. Those that lead to an
    /// account stay.
    /// </summary>
    public static void Forget(Call call, List<string> numbers)
    {
        var device = Ids.Hash(call.Request.Device);
        call.Sql.Run(
            $"""
             delete from phones
             where (device = {device} or number in (select value from json_each({numbers})))
                 and number not in (select id from identities where platform = {Identity.Phone})
             """);
        call.Sql.Run($"delete from sms_codes where number not in (select number from phones)");
        call.Sql.Run($"delete from sms_messages where number not in (select number from phones)");
    }

    /// <summary>Whether a mobile phone of the app's regions can have the number; any of another country may exist.</summary>
    static bool IsMobile(string area, string phone) => area switch
    {
        "86" => phone is { Length: 11 } and ['1', ..],
        "886" => phone is { Length: 9 } and ['9', ..],
        "852" => phone.Length == 8,
        "853" => phone is { Length: 8 } and ['6', ..],
        _ => true,
    };

    static string DeviceOf(Call call) =>
        call.Request.Device is { Length: > 0 } device ? Ids.Hash(device) : throw Refusal.BadRequest("'deviceId' is missing.");
}
