namespace Vesk.App.Notation;

/// <summary>A whole song as a tablature sheet, with a time line that follows the track and that a tap moves.</summary>
public sealed class TabView : Component
{
    /// <summary>Room for the header above the first row, and for the last row to come up from the lower edge.</summary>
    const float topLimit = 300, bottomLimit = 260;

    /// <summary>The sheet begins to move when this much of its first row has been played.</summary>
    const float RowsBeforeScrolling = 0.8f;

    public Node contentRtf = null!;
    public Node measureViewRtf = null!;
    public Node timeLineRtf = null!;
    public Node scrollViewRtf = null!;

    readonly List<TabMeasure> measureDic = [];
    SheetGeometry? sheet;
    float songLengthInSeconds;

    public MusicXML? musicData => sheet?.Score;

    TablaturePanel? tablaturePanel => Node.Get<TablaturePanel>();

    public static float GetTime(int paihao, int bpm, int xiaojie, int paishu) =>
        60f / bpm * ((xiaojie - 1) * paihao + paishu - 1);

    /// <param name="musicLyric">Empty for a song without words.</param>
    /// <exception cref="ScoreFormatException">The text is no score.</exception>
    public void InitView(string musicXml, string musicLyric)
    {
        var words = ReadWords(musicLyric);
        var built = sheet =
            new SheetGeometry(new MusicXML(musicXml), measureViewRtf.Width, GlobalData.IsUkulele ? 4 : 6, words.Count > 0);
        var lyricItems = words.Select(word => (word.Word, Place: built.Locate(word.Start)))
            .ToLookup(word => word.Place.Measure, word => new TabLyric(word.Word, word.Place.Measure, word.Place.Beat));
        measureViewRtf.Y = -topLimit;
        contentRtf.Height = topLimit + sheet.Rows * sheet.measureHeight + bottomLimit;
        measureDic.ForEach(measure => measure.Node.Destroy());
        measureDic.Clear();
        for (var id = 0; id < sheet.Score.GetMeasureCount(); id++)
        {
            var size = new Vector2(sheet.measureWidth, sheet.notesHeight);
            var node = new Node($"measure{id}") { Active = false, Pivot = new(0, 1), Size = size };
            node.SetAnchor(new(0, 1));
            node.AnchoredPosition = Upward(sheet.Origin(id));
            measureDic.Add(node.Add(new TabMeasure(sheet, id, [.. lyricItems[id]])));
            node.SetParent(measureViewRtf);
            node.MoveToBack();
        }
        timeLineRtf.Height = sheet.notesHeight + 80;
        SetTimeLinePos(0);
        OnValueChanged();
    }

    public void SetSongLength(float timeLength) => songLengthInSeconds = timeLength;

    public void ResetContent() => contentRtf.Y = 0;

    /// <returns>How many rows lie before that moment.</returns>
    public float SetTimeLinePos(float playTime)
    {
        if (sheet is not { Rows: > 0 })
            return 0;
        var (measure, beat) = sheet.Locate(playTime);
        timeLineRtf.AnchoredPosition = Upward(sheet.Origin(measure) + new Vector2(sheet.X(beat), -40));
        return (measure + beat / sheet.Score.beats) / SheetGeometry.measuresCountOnRow;
    }

    /// <summary>Moves the time line, and the sheet with it.</summary>
    public void ShowTime(float time)
    {
        var rows = SetTimeLinePos(time) - RowsBeforeScrolling;
        contentRtf.Y = Math.Clamp(rows * sheet!.measureHeight, 0, Math.Max(contentRtf.Height - scrollViewRtf.Height, 0));
    }

    /// <summary>A tap on the resting sheet sets where the next play starts, as long as that is shown.</summary>
    public void OnPointDown()
    {
        var pointer = measureViewRtf.ToLocal(Stage.Screen.ToWorld(Input.Current.PointerPosition));
        var point = Upward(pointer - new Vector2(measureViewRtf.Rect.Left, 0));
        if (tablaturePanel?.IsPlaying() != false || !timeLineRtf.Active || sheet?.TimeAt(point) is not { } moment)
            return;
        Logger.Log(TablaturePanel.LogTag, $"鼠标点击的位置：{pointer}");
        var time = Math.Min((float)moment, songLengthInSeconds);
        tablaturePanel.SeekTime(time);
        SetTimeLinePos(time);
    }

    /// <summary>Shows only the rows near the view.</summary>
    public void OnValueChanged()
    {
        foreach (var measure in measureDic)
        {
            var belowTop = topLimit - measure.Node.Y - contentRtf.Y;
            measure.Node.Active = belowTop > -sheet!.measureHeight && belowTop < scrollViewRtf.Height + sheet.measureHeight;
        }
    }

    protected override void Update()
    {
        if (sheet == null || songLengthInSeconds == 0 || tablaturePanel?.IsPlaying() != true)
            return;
        ShowTime(tablaturePanel.GetPlayTime());
    }

    static Vector2 Upward(Vector2 point) => point with { Y = -point.Y };

    // A song can be read without its words.
    static List<(string Word, float Start)> ReadWords(string script)
    {
        try
        {
            return script == "" ? [] : [.. KSC.InitKsc(script).Add.Values.SelectMany(LyricTimeline.Words)];
        }
        catch (FormatException failure)
        {
            AppLog.Warn($"The lyric can't be read: {failure.Message}");
            return [];
        }
    }
}
