/*
 * Fills one lesson card and keeps it in step with the lesson's state and the carousel. InitView
 * has to come first: it stores the manager, lesson and state that the other methods read, draws
 * the fixed parts and calls UpdateView. UpdateView redraws what progress can change, while
 * OnViewChanged answers the card's move into or out of the middle. PlayStarAnim locks the
 * carousel, and at its end HighestScoreView's rise decides who unlocks it. The card's
 * isPlayStarAni is true while stars are being lit; the state's isPlayStarAnim is true as long as
 * new ones are still to be lit.
 */
using Vesk.App.Notation;
using Vesk.App.Practice;
using Vesk.App.Worlds;

namespace Vesk.App.Learning;

/// <summary>The card of one lesson on the course board.</summary>
public sealed class StudyLessonItem : VeskElement
{
    const float StarPause = 0.5f;
    const float LockedOpacity = 0.4f;
    const float SideWay = 160;
    const float SideDelay = 0.05f;

    // A player leaves more room beside the name than a still or a diagram.
    const float NameWidthBesidePlayer = 540;
    const float NameWidth = 370;

    public StudyLessonEntryItem entryItem = null!;
    public Text text_Description = null!;
    public Text text_LessonName = null!;
    public LessonVideos lessonVideos = null!;
    public Node videoGo = null!;
    public Text videoLengthText = null!;
    public Node practiceOrGameGo = null!;
    public StarController starController = null!;
    public Text planDayText = null!;
    public Color finishedColor, currentColor, pendingColor;

    public SongCover cover = null!;
    public LessonNotes notes = null!;

    /// <summary>Holds one picture for each kind of lesson.</summary>
    public Node pictures = null!;

    public Node watchedMark = null!;

    public StudyLessonPoint lessonPoint = null!;

    HighestScoreView highestScoreView = null!;
    bool isPlayStarAni;

    public StudyCourseManager manager { get; private set; } = null!;

    public VeskLesson lessonData { get; private set; } = null!;

    public LessonState lessonState { get; private set; } = null!;

    public bool IsInView => lessonData.order == manager.currentShowLessonOrder;

    public void InitView(StudyCourseManager manager, VeskLesson lesson, LessonState state)
    {
        this.manager = manager;
        lessonData = lesson;
        lessonState = state;
        // The button needs its card before UpdateView below redraws it.
        entryItem.Init(this);
        highestScoreView = Node.Require<HighestScoreView>("highestScore");
        // Also sets finishedColor, which the plan day uses in UpdateView.
        ChangeCourseSetColor();
        // Has to run before UpdateView, because ShowStanding looks at whether the notes were
        // switched on here.
        ShowPicture();
        lessonVideos.InitLessonVideosShow(lesson.guidesVideo);
        UpdateView();
    }

    public void UpdateView()
    {
        // In the lesson data a caret marks a line break. Spaces become non-breaking, so that lines
        // don't wrap at them.
        text_Description.Value = lessonData.description.Replace('^', '\n').Replace(' ', '\u00A0');
        text_LessonName.Value = lessonData.chineseName;
        if (lessonData is VeskVideo video)
            ShowLength(video.videoLength);
        else if (lessonState is ScoredState scored)
            ShowScore(scored);
        else
            Logger.Error("TypeError");
        ShowPlanDay();
        ShowStanding();
        entryItem.UpdateView();
    }

    /// <summary>The card has come into the middle, or has left it.</summary>
    public void OnViewChanged()
    {
        entryItem.UpdateView();
        if (lessonState is ScoredState scored)
            ShowStars(scored);
        foreach (var person in pictures.GetAllBelow<Idle>())
            person.Enabled = IsInView;
        // On a card without notes the list is empty and Light does nothing.
        if (IsInView && lessonState.isEnabled)
            notes.Light();
    }

    public void ChangeCourseSetColor()
    {
        var colors = BoardColors.Current;
        Node.Require<Image>("bgs/middle").Color = Color.Rgb(colors.Card);
        Node.Require<Image>("bgs/bottom").Color = Color.Rgb(colors.Strip);
        Node.Require<Image>("bgs/wave").Color = Color.Rgb(colors.Wave);
        Node.Require<Image>("bgs/bar").Color = Color.Rgb(colors.Bar ?? colors.Strip);
        finishedColor = Color.Rgb(colors.Finished);
    }

    /// <summary>Lights the stars one by one, while the carousel stands still.</summary>
    public void PlayStarAnim()
    {
        if (lessonState is not ScoredState state)
        {
            Logger.Log(lessonData is VeskVideo ? "视频不需要播放星星动画" : "LessonType Error!");
            return;
        }
        // A second call during the animation would start the stars again, so it is dropped.
        if (isPlayStarAni)
            return;
        isPlayStarAni = true;
        manager.scrollController.Touchable = false;
        starController.SetViewWithAnim(StarPause, StarPause, ScoreRules.ScoreToStarLevel(state.highestScore), () =>
        {
            isPlayStarAni = state.isPlayStarAnim = false;
            // If the board is to move on and the score is still rising, the rise's own routine
            // hands the carousel back later; until then only a game may be swiped. Otherwise
            // nothing else is pending, and the hand-back happens here.
            if (state.isGoToNextLesson && highestScoreView.IsRising)
                manager.scrollController.Touchable = state is GameState;
            else
                manager.scrollController.HandBack(state);
        });
    }

    public void UpdateHighestScoreTex() => highestScoreView.UpdateHighestMaxScore(lessonState);

    public void PlayLessonVideosAnimation() => lessonVideos.PlayAnimation();

    /// <summary>The card in view rises; the others follow from their side, -1 being the left one.</summary>
    public void Arrive(int side)
    {
        // The card in the middle keeps the arrival set on its node. One on the left, with side -1,
        // starts 160 units further left and 0.05 seconds later.
        if (side == 0)
            return;
        var arrival = Node.Require<Arrival>();
        arrival.from = new(side * SideWay, 0);
        arrival.delay = SideDelay;
        arrival.Begin();
    }

    /// <summary>The clip opens out of its still.</summary>
    public void GrowStill()
    {
        // Without a loaded still, or with the still hidden, there is nothing to grow from and the
        // call does nothing.
        if (pictures["Video"].Require<RawImage>("Photo/Still") is { Texture: not null, Node.ActiveInHierarchy: true } still)
            VideoPoster.GrowFrom(still);
    }

    public void BringIntoView()
    {
        // Ignored while the carousel is locked, for example while stars are being lit.
        if (manager.scrollController.Touchable)
            manager.scrollController.MoveByLessonOrder(lessonData.order);
    }

    // The whole card does what its button does.
    void OnCardClick() => entryItem.Node.Require<Button>().Press();

    void ShowPicture()
    {
        // The chord trainer has to be matched before the general game case, which would otherwise
        // take it. What is neither video nor game counts as a song.
        var kind = lessonData switch
        {
            VeskVideo => "Video",
            { gameType: "chordTrainer" } => "Chords",
            VeskGame => "Listening",
            _ => "Song",
        };
        var picture = pictures.ActiveOnly(kind)!;
        text_LessonName.Node.Width = kind == "Song" ? NameWidthBesidePlayer : NameWidth;
        cover.Node.Parent!.Active = notes.Node.Active = kind == "Song";
        if (kind == "Song")
            cover.Show(lessonData.image);
        else if (kind == "Video")
            picture.Require<RawImage>("Photo/Still").Texture = manager.cards.StillOf(lessonData.id);
        else if (kind == "Chords")
            ShowChords(picture);
    }

    void ShowChords(Node picture)
    {
        var papers = picture.Children.Where(child => child.Name.StartsWith("Paper")).ToList();
        var exercise = manager.cards.ChordsOf(lessonData.id);
        var named = lessonData.chineseName.Split(' ', '、');
        // True sorts above false, so chords named in the lesson's title are taken first, and the
        // second sort restores the exercise's order. With C, G, Am, F, three papers and F in the
        // title, the first step keeps F, C, G and the card shows C, G, F.
        var chords = exercise.OrderByDescending(chord => named.Contains(NameOf(chord))).Take(papers.Count)
            .OrderBy(exercise.IndexOf).ToList();
        foreach (var (paper, chord) in papers.Zip(chords))
        {
            paper.Require<Image>("Head").Color = VeskTools.GetChordColor(chord);
            paper.Require<Text>("Name").Value = NameOf(chord);
            paper.Require<RawImage>("Diagram").Texture = manager.cards.DiagramOf(chord);
        }
        // Papers left without a chord are hidden; if there are no chords at all, that is all of
        // them.
        papers.Skip(chords.Count).ToList().ForEach(paper => paper.Active = false);

        // Cuts the name at the first underscore, so "C_2" gives "C"; a name without one stays
        // whole.
        static string NameOf(string chord) => chord.Split('_')[0];
    }

    /// <summary>Nobody sits on the card of a closed lesson, and its picture is pale.</summary>
    void ShowStanding()
    {
        var isOpen = lessonState.isEnabled;
        // True only on a song card, as ShowPicture has set it. There the picture vanishes while
        // the lesson is closed, whereas other kinds only turn pale.
        if (notes.Node.Active)
        {
            notes.Show(manager.cards.NotesOf(lessonData.id), isOpen);
            pictures.Active = isOpen;
        }
        pictures.Require<CanvasGroup>().Alpha = cover.Node.Require<CanvasGroup>().Alpha = isOpen ? 1 : LockedOpacity;

        // On the pale red of F, white would be lost.
        foreach (var name in pictures["Chords"].GetAllBelow<Text>())
            name.Color = isOpen ? VeskTools.GetChordInk(name.Value) : Ink.Dark;
        watchedMark.Active = lessonState is VideoState { IsPassed: true };
    }

    void ShowLength(int seconds)
    {
        videoGo.Active = true;
        // 125 seconds are written as 2 and 5, while 59 takes the form with seconds alone.
        videoLengthText.Value = seconds >= 60
            ? StrRes.Format("100201", seconds / 60, seconds % 60)
            : StrRes.Format("100202", seconds);
        highestScoreView.Hide();
    }

    void ShowScore(ScoredState state)
    {
        practiceOrGameGo.Active = true;
        ShowStars(state);
        UpdateHighestScoreTex();
    }

    // New stars are dark until they are lit one by one. That is for the card in the middle; beside it they are just there.
    void ShowStars(ScoredState state)
    {
        // Once cleared, the flag stays off, so a card beside the latest lesson doesn't light its
        // stars later. The course state's index is used because the first call comes while the
        // panel builds the cards, before the scroll controller is started.
        state.isPlayStarAnim &= lessonData.order == manager.courseState.latestLessonIndex;
        // A redraw during the animation would overwrite the stars already lit, so it is skipped.
        if (!isPlayStarAni)
            starController.SetViewImmediate(state.isPlayStarAnim ? 0 : ScoreRules.ScoreToStarLevel(state.highestScore));
    }

    void ShowPlanDay()
    {
        var planDayImage = Node.Require<Image>("PlanDay");
        var day = app.userManager.plan.GetPlanDayByContentId(lessonData.id);
        planDayImage.Node.Active = day != null;
        if (day == null)
            return;
        planDayText.Value = $"<size=30>{StrRes.GetText("300002")}</size>\n<size=45>{day.order:00}</size>";
        // A status without a color of its own leaves the image as it is.
        planDayImage.Color = day.ColorOfStatus(pendingColor, finishedColor, currentColor) ?? planDayImage.Color;
    }
}
