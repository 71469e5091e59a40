/*
 * Runs the major or minor game on two targets, where answer 1 is the left one and 2 the right.
 * OnOpen finds the images and starts SlideIn, and RefreshView prepares each question's sound.
 * While a piece is dragged, ShowResult lights a side; letting go calls SelectResult, which starts
 * ProcessAfterSelectResult to score the answer, show and sound the verdict and go on. isMove and
 * IsAnswered decide when a chord may sound and when an answer counts.
 */
using System.Collections;

namespace Vesk.App.Practice;

/// <summary>Major or minor: a chord sounds, and is dragged to the sun or to the moon.</summary>
public sealed class FirstMiniGamePanel : MiniGamePanel
{
    public const int Major = 1;
    public const int Minor = 2;

    const float EntranceX = 660;
    const float ShareOfWayIn = 0.1f;
    const float SilentResultSeconds = 0.5f;

    static readonly Color rightColor = Color.FromBytes(237, 182, 45, 150);
    static readonly Color errorColor = Color.FromBytes(49, 75, 122, 150);

    public Sprite? rightSprite;
    public Sprite? errorSptite;

    /// <summary>How many of the chords a run asks for.</summary>
    public int questions;

    public AudioClip[] askAudio = [];

    /// <summary>For each chord <see cref="Major"/> or <see cref="Minor"/>.</summary>
    public int[] resultsNum = [];

    Image[] selectedImages = [];
    Image[] resultImages = [];
    AudioPlay question = null!;
    /// <summary>
    /// True while the targets slide in. RefreshView and Repeat stay silent meanwhile, and SlideIn
    /// asks the first question once it is done.
    /// </summary>
    bool isMove;

    public override int QuestionCount => questions;

    protected override string PageName => "吉他游戏1界面";

    protected override int StoredQuestions => askAudio.Length;

    public override void OnOpen()
    {
        Node[] targets = [Node["BigChordsImage"], Node["SmallChordsImage"]];
        selectedImages = Array.ConvertAll(targets, target => target.Require<Image>("SelectedImage"));
        resultImages = Array.ConvertAll(targets, target => target.Require<Image>("ResultImage"));
        question = Node.Require<AudioPlay>("AudioImage");
        StartRoutine(SlideIn(targets[0], targets[1]));
        base.OnOpen();
    }

    public override void RefreshView()
    {
        base.RefreshView();
        foreach (var image in selectedImages.Concat(resultImages))
            image.Node.Active = false;
        question.SetAudioClip(OnLearnersInstrument(askAudio[Question]));
        if (!isMove)
            Ask();
    }

    /// <summary>Lights the side that the piece has been dragged to.</summary>
    public void ShowResult(int answer)
    {
        // Answers start at 1 and the arrays at 0, so Major lights the big chords' image and Minor
        // the small chords'.
        var light = selectedImages[answer - 1];
        light.Node.Active = true;
        light.Color = ColorOf(answer);
    }

    public void SelectResult(int answer)
    {
        // A question takes one answer; without this check a second one would be scored and would
        // move on twice.
        if (IsAnswered)
            return;
        IsAnswered = true;
        StartRoutine(ProcessAfterSelectResult(answer));
    }

    /// <summary>Draws as many chords of each kind, so that nobody passes by dragging everything to one side.</summary>
    protected override int[] Draw()
    {
        // With 10 questions, this keeps the first five drawn of each kind. Grouping leaves one
        // kind wholly before the other, which would give the answers away, hence the shuffle.
        int[] drawn = [.. base.Draw().GroupBy(chord => resultsNum[chord]).SelectMany(kind => kind.Take(questions / 2))];
        Stage.Random.Shuffle(drawn);
        return drawn;
    }

    protected override void Repeat()
    {
        if (!isMove && !IsAnswered)
            Ask();
    }

    Color ColorOf(int answer) => answer == resultsNum[Question] ? rightColor : errorColor;

    void Ask()
    {
        question.Node.Active = true;
        question.Play();
    }

    IEnumerator SlideIn(Node left, Node right)
    {
        // The homes must be read before the next line overwrites them with the starting points.
        var (leftHome, rightHome) = (left.AnchoredPosition, right.AnchoredPosition);
        (left.AnchoredPosition, right.AnchoredPosition) = (new(-EntranceX, 0), new(EntranceX, 0));
        isMove = true;
        question.Node.Active = false;
        // Moving by a share of what is left never quite arrives, so the loop stops within one unit
        // and the targets are then set exactly home. Only the left one is watched, as both move by
        // the same share.
        while (left.X < leftHome.X - 1)
        {
            yield return null;
            var share = Clock.Share(ShareOfWayIn);
            left.AnchoredPosition = Vector2.Lerp(left.AnchoredPosition, leftHome, share);
            right.AnchoredPosition = Vector2.Lerp(right.AnchoredPosition, rightHome, share);
        }
        left.AnchoredPosition = leftHome;
        right.AnchoredPosition = rightHome;
        isMove = false;
        Ask();
    }

    IEnumerator ProcessAfterSelectResult(int answer)
    {
        var isRight = answer == resultsNum[Question];
        var light = selectedImages[answer - 1];
        var mark = resultImages[answer - 1];
        if (isRight)
            AddRightAnswer();
        else
            Logger.Log($"*******************result = {answer}");
        question.Node.Active = false;
        // The drag showed this colour translucent; the final verdict is opaque.
        light.Color = ColorOf(answer).WithAlpha(1);
        light.Node.Active = mark.Node.Active = true;
        ShowAtNativeSize(mark, isRight ? rightSprite : errorSptite);
        audioSource.Clip = isRight ? rightClip : errorClip;
        audioSource.Play();
        // Without a clip there is no playing to wait for, so a fixed half second keeps the verdict
        // visible.
        yield return audioSource.Clip is null ? Wait.Seconds(SilentResultSeconds) : Wait.While(() => audioSource.IsPlaying);
        light.Node.Active = false;
        NextQuestion();
    }
}
