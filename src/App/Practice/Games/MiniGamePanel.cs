using System.Globalization;

namespace Vesk.App.Practice;

/// <summary>What the four listening games share: progress and score, and the way from question to question.</summary>
public abstract class MiniGamePanel : GamePanel
{
    const string ScoreLabel = "301129";
    const string UkuleleSounds = "ukulele/sounds";

    readonly SpeakerWatch speaker = new(isNeeded: true);
    int rightAnswers;
    int[] order = [];
    Archive? learnersSounds;

    /// <summary>The question has its answer; no other is taken until the next one is shown.</summary>
    public bool IsAnswered { get; protected set; }

    public abstract int QuestionCount { get; }

    /// <summary>The place of the current question among those stored.</summary>
    public int Question => order[index];

    protected abstract string PageName { get; }

    /// <summary>Each run asks for some of these, in an order of its own.</summary>
    protected virtual int StoredQuestions => QuestionCount;

    protected AudioSource audioSource => Node.Require<AudioSource>();

    public override void OnOpen()
    {
        Tallyo.PageBegin(PageName);
        learnersSounds = GlobalData.IsUkulele ? ResLoader.LoadABWithDependencies(UkuleleSounds) : null;
        RefreshView();
    }

    public override void OnClose()
    {
        Tallyo.PageEnd(PageName);
        ResLoader.UnloadBundle(UkuleleSounds);
    }

    public override void Again()
    {
        rightAnswers = 0;
        base.Again();
    }

    /// <summary>The learner wants to go on after a pause.</summary>
    public void GoOn()
    {
        Node["Paused"].Active = false;
        Repeat();
    }

    public override void RefreshView()
    {
        IsAnswered = false;
        if (index == 0)
            order = Draw();
        ShowScore();
        Node.Require<Text>("SliderText").Value = $"{index + 1}/{QuestionCount}";
        var bar = Node["SliderImage"];
        bar.Width = bar.Parent!.Width * (index + 1) / QuestionCount;
    }

    protected override void Update()
    {
        if (isFrozen || !speaker.MustPause(isJudged: false))
            return;
        var shade = Node["Paused"];
        shade.Active = true;
        shade.MoveToFront(); // A piece that was dragged lies in front of everything.
    }

    /// <summary>The stored questions in an order of chance, of which the first ones are asked.</summary>
    protected virtual int[] Draw()
    {
        int[] questions = [.. Enumerable.Range(0, StoredQuestions)];
        Stage.Random.Shuffle(questions);
        return questions;
    }

    /// <summary>Sounds the question anew, where that isn't the learner's to do.</summary>
    protected virtual void Repeat()
    {
    }

    protected static void ShowAtNativeSize(Image image, Sprite? sprite)
    {
        image.Sprite = sprite;
        image.SetNativeSize();
    }

    /// <summary>The template's chords are played on a guitar; the ukulele has each under the same name.</summary>
    protected AudioClip OnLearnersInstrument(AudioClip chord) => learnersSounds?.Load<AudioClip>(chord.Name) ?? chord;

    // Counted, not summed up, so that all parts make exactly 100.
    protected void AddRightAnswer() => score = (float)FullScore * ++rightAnswers / QuestionCount;

    protected void NextQuestion()
    {
        if (index + 1 < QuestionCount)
        {
            index++;
            RefreshView();
            return;
        }
        SendGameScore();
        ShowScore();
        Logger.Log("*******************open score panel");
        OpenScorePanel();
    }

    void ShowScore() =>
        Node.Require<Text>("ScoreText").Value = StrRes.GetText(ScoreLabel) + score.ToString("0.##", CultureInfo.InvariantCulture);
}
