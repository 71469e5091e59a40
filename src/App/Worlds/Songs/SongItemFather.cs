using Vesk.App.Practice;

namespace Vesk.App.Worlds;

/// <summary>A row or card that stands for a song: it shows the learner's best score, and a tap starts the song.</summary>
public abstract class SongItemFather : VeskElement
{
    public SongInfo songInfo { get; } = new();
    public Button myButton = null!;
    public Node myRtf = null!;

    /// <summary>Null on a row without the badge. Sought only when asked for, since a row is filled before it is first shown.</summary>
    public Node? highestScoreBgRect => field ??= Node.Search("highestScoreBg");

    public Text? highestScoreNumText => highestScoreBgRect?.Require<Text>("highestScoreNum");

    public virtual void ClickLoad() => LoadPractice();

    public void LoadPractice()
    {
        if (NotificationOffer.TakesPlaceOfSong())
            return;
        if (Node.Search("Record") is { } record)
            app.canvasManager.GrowFrom(record);
        app.playgroundManager.LoadSong(songInfo);
    }

    /// <summary>To be called whenever the row gets another song.</summary>
    public void SetCommonSongInfo(Json_AnySong song)
    {
        songInfo.SetData(song);
        CheckNeedShowHighestScore();
    }

    protected override void OnCreate() => InitAwake();

    void InitAwake()
    {
        myRtf = Node;
        myButton = Node.Require<Button>();
        myButton.OnClick.Add(ClickLoad);
    }

    void CheckNeedShowHighestScore()
    {
        var best = ScoreRules.Hundredths(songInfo.highestScore);
        highestScoreBgRect?.Active = best > 0;
        highestScoreNumText?.Value = $"{best}";
    }
}
