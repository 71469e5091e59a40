namespace Vesk.App.Learning;

/// <summary>How far a user has come on one instrument in one course grade.</summary>
[Scriptable]
public sealed class Level
{
    public int levelNum;
    public string chineseName = "";
    public string description = "";
    public string degree = "";
    public string instrumentName = "";

    /// <summary>A level that names no grade or instrument is one of the current ones.</summary>
    public void SetData(Json_NewLevelInfo data)
    {
        levelNum = data.weight;
        chineseName = data.chineseName;
        description = data.description;
        degree = data.degree.Length > 0 ? data.degree : GlobalData.CurrentCourseGrade.ToString();
        instrumentName = data.instrumentName.Length > 0 ? data.instrumentName : GlobalData.CurrentInstrument.ToString();
    }
}
