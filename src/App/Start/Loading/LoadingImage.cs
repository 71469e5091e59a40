using System.Collections;
using Vesk.App.Guidance;
using Vesk.App.Learning;
using Vesk.App.Practice;

namespace Vesk.App.Start;

/// <summary>
/// The loading screen of a song: the percentage, the lesson's tips, and before the very first song the intro movie.
/// </summary>
[Scriptable]
public sealed class LoadingImage : VeskElement
{
    const float SpinnerSpeed = 180;
    const float SpinnerStep = 30;
    const float TipsYieldAt = 0.95f;
    const float CaptionOnlyShare = 0.75f;

    LoadingTips tips = LoadingTips.None;
    Node startBtn = null!;
    Node turnedAround = null!;
    Node circleImageRTF = null!;
    Node describeRTF = null!;
    Text percentText = null!;
    Text describeHighProfileText = null!;
    RawImage lodRawImage = null!;
    Node? newMovie;
    Color highColor;
    float percent;
    float angle;
    bool isPracticeLoaded;
    bool isCompletedShowDescribe;

    /// <summary>Skips the intro movie once, for a learner who left it to tune.</summary>
    public static bool isIgnoreMovie
    {
        get => Stage.Current.Shared<Flags>().IgnoreMovie;
        set => Stage.Current.Shared<Flags>().IgnoreMovie = value;
    }

    public PracticeManager? PracticeManager { get; set; }

    /// <summary>Whoever only went to the tuner or the sheet is told nothing again.</summary>
    bool IsReturning => PracticeManager is { Place.IsKept: true };

    bool isHasLodImage => tips.PictureSet != null;

    /// <summary>Shows the screen as it is before a lesson loads.</summary>
    public void OnClear()
    {
        Node.Active = true;
        if (!IsCreated)
            return;
        StopAllRoutines();
        isCompletedShowDescribe = false;
        isPracticeLoaded = false;
        percent = 0;
        tips = LoadingTips.None;
        percentText.Value = "";
        turnedAround.Active = true;
        startBtn.Active = describeRTF.Active = lodRawImage.Enabled = false;
        newMovie?.Destroy();
        newMovie = null;
    }

    public void Init() => Init(PlaygroundManager.Instance?.GetLessonData()?.loadingDescription);

    /// <summary>Begins to show the tips of a lesson's loading description.</summary>
    public void Init(string? loadingDescription)
    {
        StopAllRoutines();
        tips = IsReturning || isIgnoreMovie ? LoadingTips.None : LoadingTips.Parse(loadingDescription);
        describeHighProfileText.Value = "";
        describeHighProfileText.Color = highColor;
        describeRTF.Active = tips.Tips.Length > 0;
        circleImageRTF.Active = !isHasLodImage;
        isCompletedShowDescribe = false;
        StartRoutine(isHasLodImage ? ShowPictureTips() : ShowTextTips());
    }

    public void SetPercent(float percent)
    {
        if (!Node.ActiveInHierarchy || isPracticeLoaded)
            return;
        this.percent = percent;
        var whole = (int)MathF.Floor(percent * 100);
        percentText.Value = $"{whole}%";
        isPracticeLoaded = whole >= 100;
    }

    /// <summary>
    /// Once the lesson is loaded, the screen goes after its text tips, or offers its start button beside the pictures.
    /// </summary>
    public void CheckReady()
    {
        if (!isPracticeLoaded)
            return;
        turnedAround.Active = false;
        if (IsReturning)
        {
            Node.Active = false;
            return;
        }
        if (!isCompletedShowDescribe && !isHasLodImage)
            return;
        if (IsMoviePlaying())
            return;
        isIgnoreMovie = false;
        startBtn.Require<Text>("_Text").Value = StrRes.GetText("301149");
        startBtn.Active = isHasLodImage;
        DisableLoadingImage();
    }

    public void OnClickStartBtn() => Node.Active = false;

    public void DisableLoadingImage() => Node.Active &= isHasLodImage;

    public void OnClickBackBtn()
    {
        app.server.StopXmlAndMp3Coooutine();
        StopAllRoutines();
    }

    protected override void OnCreate()
    {
        startBtn = Node["_startBtn"];
        turnedAround = Node["_TurnedAround"];
        circleImageRTF = Node["_CircleImage"];
        describeRTF = Node["_DescribeBG"];
        percentText = turnedAround.Require<Text>("_PrecentText");
        describeHighProfileText = describeRTF.Require<Text>("_DescribeHighProfileText");
        lodRawImage = Node.Require<RawImage>("_LodImage");
        highColor = describeHighProfileText.Color;
        OnClear();
    }

    protected override void Update()
    {
        if (isHasLodImage)
            return;
        angle += SpinnerSpeed * Clock.DeltaTime;
        circleImageRTF.Rotation = -SpinnerStep * (MathF.Floor(angle / SpinnerStep) + 1);
        isCompletedShowDescribe |= tips.Tips.Length == 0;
    }

    /// <summary>Starts the movie once, if it is due.</summary>
    bool IsMoviePlaying()
    {
        if (newMovie is null && !isIgnoreMovie && NewMoviePanel.IsDue)
        {
            newMovie = NewMoviePanel.getClone();
            newMovie.SetParent(Node.Parent!);
            newMovie.SiblingIndex = Node.SiblingIndex + 1;
            newMovie.Stretch();
        }
        return newMovie is { IsDestroyed: false };
    }

    // Each tip fades in over the first sixth of its time and out over the last. They go round until loading is nearly over.
    IEnumerator ShowTextTips()
    {
        ShowText(tips.Tips.FirstOrDefault() ?? "");
        for (var begun = Clock.Time; tips.Tips.Length > 1 && percent <= TipsYieldAt;)
        {
            var turns = (float)(Clock.Time - begun) / tips.Seconds;
            var alpha = Math.Clamp(1 - 6 * (MathF.Abs(turns % 1 - 0.5f) - 1f / 3), 0, 1);
            ShowText(tips.Tips[(int)turns % tips.Tips.Length]);
            describeHighProfileText.Color = highColor.WithAlpha(alpha);
            isCompletedShowDescribe |= turns > tips.Tips.Length - 0.5f && alpha <= 0.1f;
            yield return null;
        }
        describeHighProfileText.Color = highColor;
        isCompletedShowDescribe = true;
    }

    IEnumerator ShowPictureTips()
    {
        foreach (var tip in tips.Tips)
        {
            var parts = tip.Split('#');
            var hasPicture = parts.Length > 1;
            if (hasPicture && tips.FindPicture(parts[1]) is { } path)
                yield return ShowPicture(path);
            lodRawImage.Enabled &= hasPicture;
            ShowText(parts[0]);
            yield return Wait.Seconds(tips.Seconds * (hasPicture ? 1 : CaptionOnlyShare));
        }
    }

    IEnumerator ShowPicture(string path)
    {
        var file = WebRequest.Get(IOTools.AddressOf(path));
        yield return file;
        if (Texture.Decode(file.Bytes) is not { } picture)
            yield break;
        lodRawImage.Texture = picture;
        lodRawImage.Enabled = true;
        lodRawImage.SetNativeSize();
    }

    // With no-break spaces, a line of mixed Chinese and Latin breaks where it is full, not at its last blank.
    void ShowText(string tip) => describeHighProfileText.Value = tip.Replace(' ', '\u00A0');

    sealed class Flags
    {
        public bool IgnoreMovie;
    }
}
