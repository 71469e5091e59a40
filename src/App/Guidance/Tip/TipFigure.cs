/*
 * Moves the three parts of a bird by tables of keyframes. Hand, Body and Cap index both the parts
 * and the tables of places, whose coordinates Offset shifts for the ukulele. Callers pass their
 * own sequence to Enter, StepAside or StepBack, and Add inserts the tweens there, so the bird
 * keeps time with the rest of the tip. LateUpdate then derives the window's place from the body's.
 * OnCreate must have filled the parts before a pose or move is asked for.
 */
namespace Vesk.App.Guidance;

/// <summary>The bird beside the tip: wing, body and crest in a round window, and the ways in which they move.</summary>
public sealed class TipFigure : Component
{
    const double frame = GuidanceTip.frame;
    const float PartScale = 1.1f;
    const int Hand = 0, Body = 1, Cap = 2;

    static readonly Vector2[] Offstage = [new(67.3f, 19.6f), new(131.3f, 5.6f), new(185.9f, 55.6f)];
    static readonly Vector2[] Resting = [new(-70.6f, 37), new(-3.6f, 10.5f), new(40.4f, 53.1f)];
    static readonly Vector2[] Crouched = [new(-71, 22.9f), new(-2, 5.6f), new(44.7f, 39.2f)];
    static readonly Vector2[] UkuleleOffsets = [new(4.4f, -9.4f), new(-0.9f, -6.1f), new(-5.9f, -19.7f)];

    /// <summary>
    /// Times are in frames of 1/30 s. The last steps end at 14 + 4 = 18, when the tip's bubble
    /// starts to open.
    /// </summary>
    static readonly Move[] Entrance =
    [
        new(0, Cap, 103.8f, 99.9f, 4), new(0, Body, 72.7f, 40.7f, 4), new(0, Hand, -2.3f, 61.8f, 4),
        new(4, Cap, 35.5f, 70.5f, 6), new(4, Body, -2.5f, 9.1f, 6), new(4, Hand, -35.5f, 42.3f, 4),
        new(7, Hand, -79.3f, 31.3f, 4), new(10, Cap, 40.4f, 53.1f, 3),
        new(11, Hand, -77.5f, 30.4f, 3), new(14, Hand, -73.9f, 30.1f, 4),
    ];

    static readonly Move[] HopAside =
    [
        new(0, Hand, -238.7f, 55.1f, 5), new(0, Cap, -120.9f, 88.9f, 5), new(0, Body, -165.4f, 31.3f, 5),
        new(5, Hand, -302.1f, 30.7f, 4), new(5, Cap, -149.4f, 81.9f, 3), new(5, Body, -239.3f, -4.7f, 4),
        new(8, Cap, -205, 55, 2), new(9, Hand, -343.2f, 31.7f, 1), new(9, Body, -280.5f, -3.1f, 1),
        new(10, Cap, -226, 38, 1),
    ];

    /// <summary>
    /// Ends on the coordinates of Resting, hand and body at frame 14 and cap at 15. Change them
    /// together, or the bird settles beside its resting place.
    /// </summary>
    static readonly Move[] HopBack =
    [
        new(0, Cap, -166, 66.8f, 3), new(0, Hand, -292.5f, 35.9f, 4), new(0, Body, -238.4f, 10.7f, 4),
        new(3, Cap, -132.4f, 76.8f, 2), new(4, Hand, -155.9f, 36.9f, 6), new(4, Body, -3.6f, 10.5f, 10),
        new(5, Cap, 10, 76.8f, 6), new(10, Hand, -108.7f, 36.6f, 2), new(11, Cap, 49, 70.9f, 3),
        new(12, Hand, -70.6f, 37, 2), new(14, Cap, 40.4f, 53.1f, 1),
    ];

    static readonly Turn[] EntranceTurns = [new(0, Hand, 17, 4), new(4, Hand, 45, 7), new(11, Hand, -17, 7)];
    static readonly Turn[] AsideTurns = [new(0, Hand, -7, 9), new(5, Cap, -17, 4), new(5, Body, -20, 4)];
    static readonly Turn[] BackTurns = [new(12, Body, 0, 3), new(12, Cap, 0, 3)];

    public Node window = null!;
    public Node tipIcon = null!;

    Node[] parts = [];

    public void PoseOffstage() => Pose(Offstage);

    public void PoseAtRest()
    {
        Pose(Resting);
        parts[Hand].TweenRotation(-17, 7 * frame);
    }

    public void Enter(Sequence steps) => Add(steps, Entrance, EntranceTurns);

    /// <summary>Makes room for the bubble with the reason.</summary>
    public void StepAside(Sequence steps)
    {
        // The crouch is set without a tween, so the hop starts from there and not from wherever
        // the parts stood.
        Place(Crouched);
        Add(steps, HopAside, AsideTurns);
    }

    public void StepBack(Sequence steps) => Add(steps, HopBack, BackTurns);

    /// <summary>Wing and body fade; the crest falls after them.</summary>
    public Sequence Leave() => Node.Sequence()
        .Insert(0, parts[Hand].Require<CanvasGroup>().TweenAlpha(0, 0.15))
        .Insert(0, parts[Body].Require<CanvasGroup>().TweenAlpha(0, 0.15))
        .Insert(0.15, parts[Cap].TweenY(-106.65f, 0.2))
        .Insert(0.45, window.TweenScale(0, 0.1));

    protected override void OnCreate()
    {
        var instrument = GlobalData.IsUkulele ? "Ukulele" : "Guitar";
        var body = tipIcon.Find("body")!.ActiveOnly(instrument)!;
        var cap = tipIcon["cap"].ActiveOnly(instrument)!;
        // The order must match Hand, Body and Cap.
        parts = [body["hand"], body["body"], cap];
    }

    // The bird comes into its window from the right, and takes it along when it hops to the left.
    protected override void LateUpdate()
    {
        // For the guitar bird offstage, the body's 131.3 gives a difference of 134.9, so the
        // window stays at 0. At -280.5, where the hop aside ends, the window goes to -276.9, and
        // the icon moves 276.9 the other way so that the bird isn't shifted twice.
        window.X = Math.Min(0, parts[Body].X - Resting[Body].X);
        tipIcon.X = -window.X;
    }

    /// <summary>
    /// Applies to places and moves alike: the resting hand at (-70.6, 37) becomes (-66.2, 27.6) for
    /// the ukulele.
    /// </summary>
    static Vector2 Offset(int part) => GlobalData.IsUkulele ? UkuleleOffsets[part] : Vector2.Zero;

    void Pose(Vector2[] places)
    {
        // Tweens still running would pull the parts away again, so they go first. The steps after
        // it also undo what Leave did to opacity and to the window's size.
        Node.KillTweens(deep: true);
        Place(places);
        window.SetScale(1);
        foreach (var part in parts)
        {
            part.Rotation = 0;
            part.Scale = new Vector2(PartScale);
            part.Require<CanvasGroup>().Alpha = 1;
        }
    }

    void Place(Vector2[] places)
    {
        foreach (var (index, part) in parts.Index())
            part.AnchoredPosition = places[index] + Offset(index);
    }

    void Add(Sequence steps, Move[] moves, Turn[] turns)
    {
        foreach (var (at, part, x, y, frames) in moves)
            steps.Insert(at * frame, parts[part].TweenAnchored(new Vector2(x, y) + Offset(part), frames * frame));
        foreach (var (at, part, degrees, frames) in turns)
            steps.Insert(at * frame, parts[part].TweenRotation(degrees, frames * frame));
    }

    readonly record struct Move(int At, int Part, float X, float Y, int Frames);

    readonly record struct Turn(int At, int Part, float Degrees, int Frames);
}
