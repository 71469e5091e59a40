using Vesk.App.Practice;

namespace Vesk.App.Notation;

/// <summary>The karaoke line of the practice screen, driven by the song's time.</summary>
public sealed class LyricManager : Component
{
    const float WideScreenRatio = 1.7f;

    PracticeManager practiceManager = null!;
    LyricStrip strip = null!;
    bool isPractice;

    public bool hasLyric => strip.hasLyric;

    /// <exception cref="FormatException">The script is malformed or has no lines.</exception>
    public void Init(bool hasLyric, string lyricContent)
    {
        if (hasLyric)
            strip.Init(lyricContent);
    }

    public void ResetLyric() => SeekLyricEnd(0);

    /// <summary>Shows the line of a song time at once.</summary>
    public void SeekLyricEnd(float seekTime) => strip.ShowTime(seekTime);

    public void SetLyricModel(ModelType modelType)
    {
        isPractice = modelType == ModelType.Practice;
        strip.Node.Require<Image>().Color =
            isPractice ? Color.White.WithAlpha(89 / 255f) : Color.Rgb(GlobalData.IsGuitar ? 0x263674 : 0x0F8444);
        strip.Paint(isPractice ? Color.Rgb(0x1E2452) : Color.White,
            Color.Rgb(!isPractice ? 0xF3C641 : GlobalData.IsGuitar ? 0x1874FF : 0x0F8444));
        PlaceStrip();
        ResetLyric();
    }

    protected override void OnCreate()
    {
        practiceManager = Node.Require<PracticeManager>();
        strip = Node.Require<LyricStrip>("lyricBg");
        Stage.Screen.Resized += PlaceStrip;
    }

    protected override void OnDestroy() => Stage.Screen.Resized -= PlaceStrip;

    protected override void LateUpdate()
    {
        if (practiceManager.state == E_States.Playing)
            strip.ShowTime(practiceManager.GetReferenceTime());
    }

    void PlaceStrip() => strip.Node.AnchoredPosition =
        isPractice ? new(86.7f, Stage.Screen.Ratio > WideScreenRatio ? 204 : 284.3f) : new(0, 359.39f);
}
