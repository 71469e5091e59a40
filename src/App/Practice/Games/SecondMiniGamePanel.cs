/*
 * Asks for the one chord missing between two given ones, and plays the row as a single recording
 * instead of tile by tile. RowGamePanel does the rest.
 */
using System.Collections;

namespace Vesk.App.Practice;

/// <summary>Which chord belongs between the two?</summary>
public sealed class SecondMiniGamePanel : RowGamePanel
{
    /// <summary>
    /// Read by the place in the run, not by the stored question, so a run may have at most four
    /// questions.
    /// </summary>
    static readonly string[] describeStrs = ["301135", "301136", "301137", "301138"];

    public int missingNum = 1;
    public AudioClip[] audios3 = [];
    public string[] audio3Names = [];

    /// <summary>Each question's whole row in one recording, with the right choice and with the wrong one.</summary>
    public AudioClip[] rightChordsAudios = [], errorChordsAudios = [];

    protected override string PageName => "吉他游戏2界面";

    protected override int[] GapIndices => [missingNum];

    /// <summary>
    /// The first goes to the tile before the gap, the second to the one after it.
    /// </summary>
    protected override (AudioClip, string)[] GivenChords =>
        [(audios1[Question], audio1Names[Question]), (audios3[Question], audio3Names[Question])];

    public override void RefreshView()
    {
        base.RefreshView();
        Node.Require<Text>("ChordsDescribeText").Value = StrRes.GetText(describeStrs[index]);
    }

    protected override IEnumerator PlayRow(bool isRight)
    {
        // Played on the panel's own source, which Hush stops as well.
        audioSource.Clip = OnLearnersInstrument((isRight ? rightChordsAudios : errorChordsAudios)[Question]);
        audioSource.Play();
        yield return null;
        foreach (var tile in chordsAudioDrags)
            tile.ZoomScale();
        yield return Wait.While(() => audioSource.IsPlaying);
    }
}
