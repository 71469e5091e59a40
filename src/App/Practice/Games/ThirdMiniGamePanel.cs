/*
 * Gives three chords and asks for the one that follows, leaving the course of the question and the
 * tile-by-tile playing to RowGamePanel.
 */
namespace Vesk.App.Practice;

/// <summary>Which chord comes after these three?</summary>
public sealed class ThirdMiniGamePanel : RowGamePanel
{
    /// <summary>
    /// An index from 0, so 3 is the fourth tile.
    /// </summary>
    public int missingNum = 3;
    public AudioClip[] audios2 = [];
    public AudioClip[] audios3 = [];
    public string[] audio2Names = [];
    public string[] audio3Names = [];

    protected override string PageName => "吉他游戏3界面";

    protected override int[] GapIndices => [missingNum];

    protected override (AudioClip, string)[] GivenChords =>
    [
        (audios1[Question], audio1Names[Question]),
        (audios2[Question], audio2Names[Question]),
        (audios3[Question], audio3Names[Question]),
    ];
}
