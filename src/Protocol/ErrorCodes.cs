namespace Vesk.Protocol;

/// <summary>The server's failure codes. Padded to six digits, each is the id of the text that the app shows.</summary>
public static class ErrorCodes
{
    public const string BadRequest = "26001";
    public const string NoSession = "26002";
    public const string Forbidden = "26003";
    public const string NotFound = "26004";
    public const string SmsCodeWrong = "26005";
    public const string SmsCodeExpired = "26006";
    public const string AlreadyDone = "26007";
    public const string NotEnough = "26008";
    public const string TooOften = "26009";
    public const string IdentityTaken = "26010";
    public const string SessionEnded = "26011";
    public const string BadFile = "26012";
    public const string ServerFault = "26013";

    /// <summary>
    /// A song or video is still being made; the payload is a <see cref="MediaProgress"/>. Asked again, it comes.
    /// </summary>
    public const string BeingMade = "26014";

    /// <summary>The disk has no room for what was sent.</summary>
    public const string DiskFull = "26015";
}
