using System.Collections;
using Vesk.App.Guidance;

namespace Vesk.App.Learning;

/// <summary>Owns a map's position: where a visit starts, the pan limits, the glide and the guide's tour.</summary>
public sealed class MapMoveController : VeskElement
{
    const float maxSpeed = 10000;
    const float smoothTime = 0.3f;
    const float GlideSeconds = 0.9f;

    // The frame in which the map was made is long, and would swallow the beginning.
    const float LongestStep = 1 / 30f;
    const float LeastAnnouncedDrag = 5;
    const float GivenHeightShare = 0.7f;

    /// <summary>Margins of the map that are never shown, in map units.</summary>
    public float scope_right, scope_left, scope_bottom, scope_top;

    Node[] coursesRect = [];
    float leftX, rightX, topY, bottomY;
    Vector2 currentVelocity;
    Vector2 targetPos;
    Glide? glide;
    Animator animator = null!;

    /// <summary>The glide is on. It stays on at its target, until the map is touched or placed.</summary>
    public bool isAutoMove { get; private set; }

    /// <summary>The station with the next lesson to learn.</summary>
    public int LearnersCourse => Enumerable.Range(0, coursesRect.Length)
        .TakeWhile(order => order == 0 || app.playgroundManager.GetCourseState(MapName.StudyMap, order)?.isReached == true)
        .Last();

    static Tour FirstVisit => GlobalData.CurrentInstrument switch
    {
        Instrument.Guitar => new Tour(new Vector2(1540, 146), Delay: 0.01f, Seconds: 7.3f),
        Instrument.Keyboard => new Tour(new Vector2(1579, 292), Delay: 0.1f, Seconds: 6),
        _ => new Tour(new Vector2(1110.48f, 21.882f), Delay: 0.1f, Seconds: 6.3f),
    };

    float Scale => Node.Scale.X;

    int CurrentCourse => app.playgroundManager.GetCourseData()?.order ?? app.playgroundManager.CourseIndex;

    public void Init()
    {
        coursesRect = [.. Node["_Pivots"].Children];
        animator = Node.Require<Animator>();
        animator.Enabled = false;
        SetLimit();
        PlaceForVisit();
    }

    /// <summary>Works the limits out for the present scale and screen, and keeps to them.</summary>
    public void SetLimit()
    {
        var play = (Scale * Node.Size - app.canvasManager.canvasRtf.Size) / 2;
        leftX = Scale * scope_right - play.X;
        rightX = play.X - Scale * scope_left;
        bottomY = Scale * scope_top - play.Y;
        topY = play.Y - Scale * scope_bottom;
        CheckLimit();
    }

    public void CheckLimit() =>
        Node.AnchoredPosition = new Vector2(Math.Min(Math.Max(Node.X, leftX), rightX), Math.Max(Math.Min(Node.Y, topY), bottomY));

    /// <summary>Glides until that station is in the middle.</summary>
    public void MoveToTargetPos(int courseOrder)
    {
        if (Station(courseOrder) is { } station)
            MoveToTargetPos(-station.X, -station.Y);
    }

    /// <summary>Glides to a position given at scale 1, so that a zoom on the way keeps the goal.</summary>
    public void MoveToTargetPos(float x, float y)
    {
        targetPos = new Vector2(x, y);
        isAutoMove = true;
        glide = null;
    }

    public void MoveToOriginPosition() => MoveToTargetPos(CurrentCourse);

    /// <param name="y">Unless 0, it decides the height in place of the station.</param>
    public void MoveToTargetPosImmediate(int courseOrder, float y)
    {
        if (Station(courseOrder) is { } station)
            JumpTo(new Vector2(-station.X * Scale, y == 0 ? -station.Y * Scale : y * GivenHeightShare));
    }

    /// <summary>Jumps to the beginning of a guitar map.</summary>
    public void MoveToTargetPosImmediate() => JumpTo(new Vector2(2751.304f, GlobalData.IsIntermediate ? 454 : 402.4f));

    public void MoveToPos(float x, float y)
    {
        Logger.Log($"{x}");
        SetLimit();
        JumpTo(new Vector2(x, y));
    }

    public void MoveToTargetPosImmediateByDeltaPos(float dx, float dy)
    {
        if (app.isMoveMap && Math.Max(Math.Abs(dx), Math.Abs(dy)) > LeastAnnouncedDrag)
        {
            app.isMoveMap = false;
            _ = new LeftMoveMessage();
        }
        JumpTo(Node.AnchoredPosition + new Vector2(dx, dy));
    }

    public void StopMove()
    {
        isAutoMove = false;
        currentVelocity = Vector2.Zero;
        glide = null;
    }

    /// <summary>The position that puts a station in the middle at the present scale.</summary>
    public Vector3 GetCourseRect(int order) => new(-coursesRect[order].AnchoredPosition * Scale, 0);

    public void GuideMoveAni() => RestartRoutine(GuideMoveAniCoro(FirstVisit));

    // The spring's course is exact for any step, so it follows the frames: on fixed steps the whole picture would judder.
    protected override void Update()
    {
        if (glide is { } under)
        {
            var time = under.Time + Math.Min(Clock.DeltaTime, LongestStep);
            var share = Ease.InOutSine.At(Math.Min(time / GlideSeconds, 1));
            Node.AnchoredPosition = Vector2.Lerp(under.From, targetPos * Scale, share);
            glide = time < GlideSeconds ? under with { Time = time } : null;
        }
        else if (isAutoMove)
        {
            Node.AnchoredPosition =
                Smooth.Damp(Node.AnchoredPosition, targetPos * Scale, ref currentVelocity, smoothTime, Clock.DeltaTime, maxSpeed);
        }
        else
        {
            return;
        }
        CheckLimit();
    }

    IEnumerator GuideMoveAniCoro(Tour tour)
    {
        yield return Wait.Seconds(tour.Delay);
        animator.Enabled = true;
        for (var end = Clock.Time + tour.Seconds; Clock.Time < end;)
        {
            // The path is drawn for a screen of 16 : 9; a wider one would look past the edge.
            CheckLimit();
            yield return null;
        }
        animator.Enabled = false;
        CheckLimit();
        app.guideManager.LiveItem?.Maps.isMapMove = false;
    }

    void PlaceForVisit()
    {
        if (app.isReturnFromStudyCourse)
        {
            app.isReturnFromStudyCourse = false;
            MoveToTargetPosImmediate(CurrentCourse, 0);
        }
        else if (GuideManager.IsPending(NavigationProgressDefine.flow1))
        {
            Node.AnchoredPosition = FirstVisit.Start;
        }
        else
        {
            // The current course may still be one of another map.
            app.playgroundManager.CourseIndex = LearnersCourse;
            ShowBeginning();
            MoveToOriginPosition();
            glide = new Glide(Node.AnchoredPosition, 0);
        }
    }

    void ShowBeginning()
    {
        if (GlobalData.IsGuitar)
            MoveToTargetPosImmediate();
        else if (GlobalData.IsKeyboard)
            JumpTo(new Vector2(2508, 435));
        else
            MoveToTargetPosImmediate(0, 0);
    }

    void JumpTo(Vector2 position)
    {
        Node.AnchoredPosition = position;
        StopMove();
        CheckLimit();
    }

    Node? Station(int order)
    {
        var station = coursesRect.ElementAtOrDefault(order);
        if (station is null)
            AppLog.Error("Order越界");
        return station;
    }

    /// <summary>The way from the map's beginning to the learner, which takes its time before it becomes the usual pan.</summary>
    readonly record struct Glide(Vector2 From, float Time);

    readonly record struct Tour(Vector2 Start, float Delay, float Seconds);
}
