namespace Vesk.Server;

/// <summary>Ends a request with one of the <see cref="ErrorCodes"/>.</summary>
sealed class Refusal(string code, string message) : Exception(message)
{
    public string Code { get; } = code;

    public object Payload { get; init; } = new { };

    /// <summary>Whether what the request wrote so far stays, such as the count of a wrong guess.</summary>
    public bool KeepsChanges { get; init; }

    public int Status => Code switch
    {
        ErrorCodes.BadRequest or ErrorCodes.SmsCodeWrong or ErrorCodes.SmsCodeExpired => 400,
        ErrorCodes.NoSession or ErrorCodes.SessionEnded => 401,
        ErrorCodes.Forbidden => 403,
        ErrorCodes.NotFound => 404,
        ErrorCodes.AlreadyDone or ErrorCodes.NotEnough or ErrorCodes.IdentityTaken => 409,
        ErrorCodes.BadFile => 413,
        ErrorCodes.TooOften => 429,
        ErrorCodes.BeingMade => 503,
        ErrorCodes.DiskFull => 507,
        _ => 500,
    };

    public static Refusal BadRequest(string message) => new(ErrorCodes.BadRequest, message);

    public static Refusal NotFound(string thing) => new(ErrorCodes.NotFound, $"There is no such {thing}.");

    public static Refusal AlreadyDone(string message) => new(ErrorCodes.AlreadyDone, message);

    public static Refusal Forbidden(string message) => new(ErrorCodes.Forbidden, message);
}
