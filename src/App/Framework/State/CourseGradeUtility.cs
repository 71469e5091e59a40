namespace Vesk.App.Framework;

/// <summary>Stores the course grade of each user and instrument.</summary>
public static class CourseGradeUtility
{
    public static void SetUserLevel(CourseGrade courseGrade) => StoredSettings.SetInt(Key(Instrument.Null), (int)courseGrade);

    /// <summary>The grade for an instrument; <see cref="Instrument.Null"/> means the current one.</summary>
    public static CourseGrade GetUserLevel(Instrument instrument = Instrument.Null) =>
        (CourseGrade)StoredSettings.GetInt(Key(instrument), (int)CourseGrade.Primary);

    static string Key(Instrument instrument)
    {
        var userId = ServerInterface.getUserId();
        return $"{(instrument == Instrument.Null ? GlobalData.CurrentInstrument : instrument)}CourseGrade{userId}";
    }
}
