using System.Collections;
using Vesk.App.Learning;

namespace Vesk.App.Guidance;

/// <summary>The way of a new learner onto the study map, and the first visits of the other maps.</summary>
public sealed class MapGuides : GuidePart
{
    const float DiscWidths = 1.3f;
    const int Discs = 4;

    /// <summary>Discs 0 to 3 rise from the lower edge to form a sound hole; picks 4 to 6 jump onto its strings.</summary>
    static readonly (double At, int Item, float Y, double Seconds)[] TourMoves =
    [
        (0, 0, 71, 0.5), (0.15, 1, 71, 0.65), (0.4, 2, 71, 0.45), (0.6, 3, 71, 0.35), (0.6, 4, 583, 0.15),
        (0.75, 0, 364, 0.15), (0.75, 5, 618.45f, 0.15),
        (0.9, 1, 364, 0.15), (0.9, 2, 364, 0.15), (0.9, 3, 364, 0.15), (0.9, 6, 641, 0.15),
    ];

    /// <summary>The map's tour is under way; the map clears this at its end.</summary>
    public bool isMapMove;

    public Node studyMapAni = null!;
    public AudioClip? tourStartClip;
    public AudioClip? tourEndClip;

    static (float Scale, Vector2 Position)? FirstStationView => GlobalData.CurrentInstrument switch
    {
        Instrument.Guitar => (0.79f, new Vector2(2705.119f, 394.912f)),
        Instrument.Ukulele => (0.6f, new Vector2(1561.924f, 165.1f)),
        Instrument.Keyboard => (0.6f, new Vector2(2508, 435)),
        _ => null,
    };

    IReadOnlyList<Node> studyMapAniItems => studyMapAni.Children;

    /// <summary>Opens the beginners' study map, where the tour goes on.</summary>
    public void TopPanelFlowGuide()
    {
        GlobalData.CurrentCourseGrade = CourseGrade.Primary;
        app.playgroundManager.LoadMap(GlobalData.IsGuitar ? MapName.GuitarStudyMap
            : GlobalData.IsKeyboard ? MapName.KeyboardStudyMap
            : MapName.UkuleleStudyMap);
        Node.Destroy();
    }

    public void StudyMapPanelFlowGuide(StudyMapManager studyMapManager, LevelSelectWidget? levelSelectWidget) =>
        Runner.StartRoutine(Tour(studyMapManager, levelSelectWidget));

    public void StudyMapPanelGuide1(StudyMapManager studyMapManager) => Runner.StartRoutine(PointToFirstStation(studyMapManager));

    /// <param name="moveToTargetY">Slides the map's content to a height in so many seconds.</param>
    public void PlayMapPanelGuide1(Action<float, float> moveToTargetY) =>
        Runner.StartRoutine(SlideMapIn(moveToTargetY, 4, NavigationProgressDefine.playmap1, "PlayPanelNavigation"));

    /// <inheritdoc cref="PlayMapPanelGuide1"/>
    public void PracticeMapPanelGuide1(Action<float, float> moveToTargetY) =>
        Runner.StartRoutine(SlideMapIn(moveToTargetY, 2.8f, NavigationProgressDefine.practicemap1, "PracticePanelNavigation"));

    public void IntermediateStudyMapPanelGuide(StudyMapManager studyMapManager)
    {
        if (studyMapManager.Node.Search("InterMediateGuitarStudyMap/moveBg") is { } layers)
            Runner.StartRoutine(StartLayers(layers.GetAllBelow<BgImageMove>()));
    }

    static IEnumerator StartLayers(List<BgImageMove> layers)
    {
        for (var i = layers.Count - 1; i >= 0 && !layers[i].IsDestroyed; i--)
        {
            layers[i].StartMove();
            yield return Wait.Seconds(1);
        }
    }

    static void HideRedDots(StudyMapManager map) => map.Node.GetBelow<MenuWidgetView_Map>()?.GuideSetRedDot(false, true);

    static IEnumerator ZoomToFirstStation(StudyMapManager map)
    {
        if (FirstStationView is not (var scale, var position))
            yield break;
        map.mapScaleController?.ScaleForGuidance(scale, 0);
        yield return Wait.Seconds(0.01);
        map.mapMoveController?.MoveToPos(position.X, position.Y);
    }

    IEnumerator Tour(StudyMapManager map, LevelSelectWidget? levelSelectWidget)
    {
        Runner.rayCastMask.Active = Runner.isGuideMask = true;
        Runner.MoveUnder(map.Node);
        yield return Wait.Seconds(0.01);

        HideRedDots(map);
        app.audioManager.PlaySFX(tourStartClip);
        isMapMove = map.mapMoveController != null;
        map.mapScaleController?.ScaleImmediate(0);
        map.mapMoveController?.GuideMoveAni();
        yield return Wait.While(() => isMapMove);

        yield return CoverMap();
        yield return ZoomToFirstStation(map);
        yield return UncoverMap();

        studyMapAni.Active = Runner.rayCastMask.Active = Runner.isGuideMask = false;
        GuideManager.MarkDone(NavigationProgressDefine.flow1);
        StoredSettings.SetString(LevelSelectWidget.MoveLeftKey, "false");
        if (AppConst.IsRegion_CN && levelSelectWidget != null)
        {
            levelSelectWidget.Node.Active = true;
            levelSelectWidget.Show();
        }
        if (AppConst.IsRegion_CN || AppConst.IsRegion_HK || AppConst.IsRegion_TW)
            StudyMapPanelGuide1(map);
    }

    Sequence CoverMap()
    {
        var side = DiscWidths * app.canvasManager.canvasRtf.Width;
        // They wait just below the screen, so that their pictures are ready when they rise.
        foreach (var disc in studyMapAniItems.Take(Discs))
        {
            disc.Size = new Vector2(side);
            disc.Y = -side / 2;
            disc.Active = true;
        }
        studyMapAni.Active = true;

        var moves = Node.Sequence().Insert(0.7, () => app.audioManager.PlaySFX(tourEndClip));
        foreach (var (at, index, y, seconds) in TourMoves)
        {
            var item = studyMapAniItems[index];
            moves.Insert(at, () => item.Active = true).Insert(at, item.TweenY(y, seconds));
        }
        return moves;
    }

    IEnumerator UncoverMap()
    {
        foreach (var pick in studyMapAniItems.Skip(Discs))
            pick.Require<Image>().TweenAlpha(0, 0.2);
        yield return Wait.Seconds(0.2);

        foreach (var disc in studyMapAniItems.Take(Discs - 1))
            disc.Active = false;
        var soundHole = studyMapAniItems[Discs - 1];
        soundHole.Y = 1275.34f;
        yield return soundHole.TweenY(4696.6f, 0.8);
    }

    IEnumerator PointToFirstStation(StudyMapManager map)
    {
        Runner.MoveUnder(map.Node.GetAbove<StudyMapPanel>()?.Node ?? map.Node);
        yield return Wait.Seconds(0.01);

        HideRedDots(map);
        if (map.Node.Search("_Pivots/0") is not { } station)
            yield break;

        // The station's pick stands out of the circle; a tap on it counts as well.
        station.Get<Button>()?.OnClick.Add(FinishFirstStation);
        var circle = Runner.ShowClickCircle(station, () =>
        {
            FinishFirstStation();
            PlaygroundManager.Instance?.LoadCourse(0);
        });

        // It moves with the map, so a drag would end on it.
        circle.Node.Add<DraggableButton>();
    }

    void FinishFirstStation()
    {
        if (!IsDestroyed)
            Runner.Finish(NavigationProgressDefine.studymap1, "StudyMapFirstStation");
    }

    IEnumerator SlideMapIn(Action<float, float> moveToTargetY, float seconds, string key, string log)
    {
        Runner.rayCastMask.Active = true;
        yield return null;
        moveToTargetY(0, seconds);
        yield return Wait.Seconds(seconds);
        Runner.Finish(key, log);
    }
}
