/*
 * Runs each question of a chord row, from laying out the tiles to the verdict. OnOpen collects the
 * tiles, and RefreshView sets them up anew for each question. A drop reaches SetSelectedResultNum,
 * which plays the row once all gaps are filled and offers the submit button. OnClickSubmit then
 * locks the answer and starts PlayProcess, which scores it, shows the verdict, corrects a wrong
 * row and goes on to the next question. Subclasses name the gaps and the given chords, and may
 * replace PlayRow. The clip and name arrays are read at Question, so their entries must line up
 * with resultNums.
 */
using System.Collections;

namespace Vesk.App.Practice;

/// <summary>A game in which the gaps of a row of chords are filled from two sounding choices, heard, and submitted.</summary>
public abstract class RowGamePanel : MiniGamePanel
{
    /// <summary>
    /// Seconds that the right chords get for their glide before the corrected row is played.
    /// </summary>
    const float CorrectionDelay = 0.2f;

    public Sprite? rightSprite;
    public Sprite? errorSprite;
    public Color rightColor;
    public Color errorColor;
    public AudioClip[] audios1 = [];
    public string[] audio1Names = [];
    public AudioClip[] choiceAudios1 = [];
    public AudioClip[] choiceAudios2 = [];
    public string[] choiceAudio1Names = [];
    public string[] choiceAudio2Names = [];

    /// <summary>For each question the choice, 1 or 2, that belongs in the first gap.</summary>
    public int[] resultNums = [];

    protected RowDrag[] chordsAudioDrags = [];

    RowDrag[] choiceAudioDrags = [];
    Image row = null!;
    Image result = null!;
    AudioSource resultAudioSource = null!;
    Node submitBtnGo = null!;
    Node choicesGo = null!;
    ChordTrain train = null!;

    public override int QuestionCount => resultNums.Length;

    /// <summary>The tiles that take a choice, from the left.</summary>
    public RowDrag[] Gaps { get; private set; } = [];

    protected abstract int[] GapIndices { get; }

    /// <summary>The chords that the current question gives, in the order of their tiles.</summary>
    protected abstract (AudioClip Clip, string Name)[] GivenChords { get; }

    bool IsFilled => Array.TrueForAll(Gaps, gap => gap.HeldChoice is not null);

    /// <summary>
    /// The first gap decides alone, as a second one is taken to have the other choice. An empty
    /// first gap counts as not right, because null equals no number.
    /// </summary>
    bool IsRight => Gaps[0].HeldChoice?.resultNum == resultNums[Question];

    public override void OnOpen()
    {
        row = Node.Require<Image>("ChordsAudioImageBG");
        result = Node.Require<Image>("ResultImage");
        resultAudioSource = result.Node.Require<AudioSource>();
        submitBtnGo = Node["SubmitButton"];
        choicesGo = Node["Choices"];
        train = row.Node.Require<ChordTrain>();
        chordsAudioDrags = [.. row.Node.GetAllBelow<RowDrag>()];
        choiceAudioDrags = [.. choicesGo.GetAllBelow<RowDrag>()];
        // Has to be done before base.OnOpen, which calls RefreshView and so needs the gaps.
        Gaps = Array.ConvertAll(GapIndices, tile => chordsAudioDrags[tile]);
        base.OnOpen();
    }

    public override void RefreshView()
    {
        // Comes first, since it draws the order at the start of a run and Question reads from
        // that.
        base.RefreshView();
        // Except keeps the order of the tiles: of four tiles with the gap at index 3, tiles 0, 1
        // and 2 get the given chords.
        foreach (var (tile, chord) in chordsAudioDrags.Except(Gaps).Zip(GivenChords))
            tile.Show(OnLearnersInstrument(chord.Clip), chord.Name);
        foreach (var gap in Gaps)
            gap.Empty();
        foreach (var choice in choiceAudioDrags)
        {
            // Showing the choice also brings it back after Hold has hidden it; it keeps its own
            // label.
            choice.Show(ChordOf(choice.resultNum).Clip, choice.Label);
            choice.ResetAchoredPosition();
        }
        row.Color = errorColor;
        submitBtnGo.Active = result.Node.Active = false;
        ShowChoices(true);
        train.Arrive();
    }

    /// <summary>Puts a choice into a gap; one that was there goes back.</summary>
    public void SetSelectedResultNum(RowDrag choice, RowDrag gap)
    {
        // Also stops a row that is still sounding and frees the gap, so that Hold never overwrites
        // a choice that would then stay hidden.
        TakeBack(gap);
        gap.Hold(choice);
        gap.Tint(frame: Color.White, mark: rightColor);
        if (!IsFilled)
            return;
        submitBtnGo.Active = true;
        StartRoutine(ProcessAfterSelected());
    }

    /// <summary>Sends the choice that a gap holds back to the others.</summary>
    public void TakeBack(RowDrag gap)
    {
        Hush();
        // Must precede Empty, which clears HeldChoice and moves the gap back to its place.
        gap.HeldChoice?.GlideHomeFrom(gap.Node.Position);
        gap.Empty();
        submitBtnGo.Active = false;
    }

    public void OnClickSubmit()
    {
        if (IsAnswered || !IsFilled)
            return;
        // Set before the routine starts, so that a second click returns early and can't score the
        // question twice.
        IsAnswered = true;
        Hush();
        StartRoutine(PlayProcess());
    }

    /// <summary>Lets the row be heard as it stands, which is the right way or the wrong one.</summary>
    protected virtual IEnumerator PlayRow(bool isRight)
    {
        foreach (var sound in chordsAudioDrags.Select(tile => tile.audioPlay!))
        {
            sound.Play();
            yield return Wait.While(sound.GetIsPlaying);
        }
    }

    (AudioClip Clip, string Name) ChordOf(int choice) => choice == 1
        ? (OnLearnersInstrument(choiceAudios1[Question]), choiceAudio1Names[Question])
        : (OnLearnersInstrument(choiceAudios2[Question]), choiceAudio2Names[Question]);

    void Hush()
    {
        // Stopped by name, because PlayProcess calls this method too and has to run on.
        StopRoutine(nameof(ProcessAfterSelected));
        foreach (var source in Node.GetAllBelow<AudioSource>().Append(audioSource))
            source.Stop();
    }

    void ShowChoices(bool isShown) => choicesGo.Active = Node["ChoiceAudioImageBg"].Active = isShown;

    /// <summary>The gaps, with that choice in the first and the other in a second.</summary>
    IEnumerable<(RowDrag Gap, int Choice)> FilledWith(int firstChoice) => Gaps.Zip([firstChoice, firstChoice == 1 ? 2 : 1]);

    void Reveal(int firstChoice)
    {
        // The pairs end with the gaps: for a first choice of 2, one gap gets 2, while two gaps get
        // 2 and 1. HeldChoice stays untouched.
        foreach (var (gap, choice) in FilledWith(firstChoice))
        {
            var (clip, name) = ChordOf(choice);
            gap.Show(clip, name);
            gap.Tint(frame: errorColor, mark: Color.White);
        }
    }

    /// <summary>The right chords come over from the siding by themselves.</summary>
    void Correct()
    {
        Reveal(resultNums[Question]);
        // Choices count from 1 and their tiles from 0, so choice 2 glides over from
        // choiceAudioDrags[1].
        foreach (var (gap, choice) in FilledWith(resultNums[Question]))
            gap.GlideHomeFrom(choiceAudioDrags[choice - 1].Node.Position);
    }

    void ShowVerdict(bool isRight)
    {
        ShowChoices(false);
        submitBtnGo.Active = false;
        result.Node.Active = true;
        row.Color = result.Color = isRight ? rightColor : errorColor;
        ShowAtNativeSize(result.Node[0].Require<Image>(), isRight ? rightSprite : errorSprite);
        resultAudioSource.Clip = isRight ? rightClip : errorClip;
        resultAudioSource.Play();
        if (isRight)
            Node.Require<Animator>("Engine").Play("blow");
        else
            train.Bump();
    }

    IEnumerator ProcessAfterSelected()
    {
        yield return PlayRow(IsRight);
    }

    IEnumerator PlayProcess()
    {
        var isRight = IsRight;
        if (isRight)
            AddRightAnswer();
        Reveal(Gaps[0].HeldChoice!.resultNum);
        ShowVerdict(isRight);
        yield return Wait.While(() => resultAudioSource.IsPlaying);
        if (!isRight)
        {
            Correct();
            result.Node.Active = false;
            row.Color = rightColor;
            yield return Wait.Seconds(CorrectionDelay);
            // Plays to the end unless the input's WentUp cuts it short. The routine is stopped
            // before Hush, as silence alone would end its wait and let the next tile sound.
            var example = StartRoutine(PlayRow(isRight: true));
            yield return Wait.Until(() => example.IsDone || Input.Current.WentUp);
            example.Stop();
            Hush();
        }
        train.Leave();
        yield return Wait.Seconds(ChordTrain.LeaveSeconds);
        NextQuestion();
    }
}
