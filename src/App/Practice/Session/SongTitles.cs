/*
 * Fills the title labels whenever the mode changes. In performance mode an empty label starts a
 * routine that types the name, the metre and the name again, while a label that already has text
 * gets the name at once.
 */
using System.Collections;
using System.Globalization;

namespace Vesk.App.Practice;

/// <summary>The song's name and metre at the top. The first performance types them in.</summary>
public sealed class SongTitles : SongPart
{
    const float Pause = 1;

    /// <summary>
    /// No-break spaces keep the name from being wrapped between its words.
    /// </summary>
    string SongName => Song.practice?.chineseName.Replace(' ', '\u00A0') ?? "";

    string MetreText => StrRes.Format("301121", Song.Score?.beats, Song.Score?.beatType);

    TextSizeByContent songNameText => Node.Require<TextSizeByContent>("_SongName");

    public override void OnModeSwitched(bool isPerformance)
    {
        if (isPerformance)
            SetPerformanceName();
        else
            SetPracticeName();
    }

    protected override void OnCreate() => Node.Require<Text>("LoadingTitle").Value = SongName;

    void SetPerformanceName()
    {
        // Typing still under way must end before the label is written, or its next step would
        // overwrite the full name.
        StopRoutine(nameof(SetName));
        if (songNameText.thisText.Value == "")
            StartRoutine(SetName());
        else
            songNameText.SetText(SongName);
    }

    void SetPracticeName()
    {
        Node.Require<TextSizeByContentSub>("_PracticeSongName").SetText(SongName);
        Node.Require<Text>("_clefAndBeatType").Value = MetreText;
    }

    IEnumerator SetName()
    {
        yield return Type(SongName);
        yield return Wait.Seconds(Pause);
        yield return Type(MetreText);
        yield return Wait.Seconds(Pause);
        yield return Type(SongName);
    }

    IEnumerator Type(string text)
    {
        var label = songNameText;
        for (var length = 0; length < text.Length;)
        {
            // Advances by whole text elements, so a letter with a combining accent, two chars
            // long, appears in one step and is never cut in half.
            length += StringInfo.GetNextTextElementLength(text, length);
            label.SetText(text[..length]);
            yield return null;
        }
    }
}
