namespace Vesk.App.Account;

/// <summary>Until when the server sends a number no other code. Other numbers don't wait for it.</summary>
sealed class SmsPauses
{
    const int Seconds = 60;

    readonly Dictionary<string, double> ends = [];

    public static SmsPauses Current => Stage.Current.Shared<SmsPauses>();

    public void Begin(string areaCode, string phone) => ends[KeyOf(areaCode, phone)] = Stage.Current.Clock.Time + Seconds;

    public void End(string areaCode, string phone) => ends.Remove(KeyOf(areaCode, phone));

    public void EndAll() => ends.Clear();

    /// <summary>How long a number has to wait for its next code; 0 or less if it may get one now.</summary>
    public float SecondsLeft(string areaCode, string phone) =>
        (float)(ends.GetValueOrDefault(KeyOf(areaCode, phone)) - Stage.Current.Clock.Time);

    /// <summary>With the 0 that some dial at home it is the same number.</summary>
    static string KeyOf(string areaCode, string phone) => $"{areaCode} {phone.TrimStart('0')}";
}
