namespace Vesk.App.Practice;

/// <summary>In which order do the two chords in the middle come?</summary>
public sealed class FourthMiniGamePanel : RowGamePanel
{
    public int[] missingNums = [1, 2];
    public AudioClip[] audios4 = [];
    public string[] audio4Names = [];

    protected override string PageName => "吉他游戏4界面";

    protected override int[] GapIndices => missingNums;

    protected override (AudioClip, string)[] GivenChords =>
        [(audios1[Question], audio1Names[Question]), (audios4[Question], audio4Names[Question])];
}
