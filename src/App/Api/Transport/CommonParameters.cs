/*
 * Builds the query-style text that describes the sender of a request. The part about the
 * installation is built once and shared, while the region, instrument, experiments and user are
 * read anew for each request, because they can change during a run.
 */
using System.Security.Cryptography;
using Vesk.Protocol;

namespace Vesk.App.Api;

/// <summary>What every request says about the installation and about what is being learnt.</summary>
sealed class CommonParameters
{
    const string SerialKey = "__install_serial";
    const int SerialLength = 24;

    readonly string installation = CommonHeader.GetHeader() + "&" + Fields.ToQuery(
        [new("serverName", UConfig.GetServerName()), new("installSerial", InstallSerial())]);

    /// <summary>The value of the header for a request made now.</summary>
    public static string Current => $"{Stage.Current.Shared<CommonParameters>().installation}&{Fields.ToQuery(Situation())}";

    public static Field Instrument => new("instrumentName", GlobalData.CurrentInstrument.ToString());
    public static Field Degree => new("degree", GlobalData.CurrentCourseGrade.ToString());

    /// <summary>
    /// An empty array when there are no experiments, so callers can loop over it or spread it
    /// without a check.
    /// </summary>
    public static Field[] Experiments =>
        GlobalData.experiment is { Exists: true } experiments ? [new("experiments", experiments.ToString())] : [];

    /// <summary>
    /// What is unknown is left out instead of being sent empty; only the region is always there.
    /// </summary>
    static IEnumerable<Field> Situation()
    {
        yield return new("region", AppConst.Region);
        // The enum needs its namespace, since plain Instrument means the property above.
        if (GlobalData.CurrentInstrument != Framework.Instrument.Null)
            yield return Instrument;
        foreach (var experiments in Experiments)
            yield return experiments;
        if (ServerInterface.getUserId() is { Length: > 0 } userId)
            yield return new("userId", userId);
    }

    static string InstallSerial()
    {
        // Drawn once and then read from the settings, so the serial stays the same in later runs
        // as long as the settings are kept.
        if (!StoredSettings.HasKey(SerialKey))
            StoredSettings.SetString(SerialKey, RandomNumberGenerator.GetString("0123456789", SerialLength));
        return StoredSettings.GetString(SerialKey, "");
    }
}
