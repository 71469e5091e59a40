/*
 * Reports that the pop-up was opened and moves two pictures together in endless loops. OnStart
 * sends the reports, hooks the copy button and starts two independent sequences, one for position
 * and one for rotation. Each schedules its steps as callbacks and ends by calling the method that
 * built it, which kills the old sequence and builds the next.
 */
namespace Vesk.App.Guidance;

/// <summary>Reports the pop-up with the teaching assistant's id, and lets the head in it bob and sway.</summary>
public sealed class TeacherHelpPanel : Component
{
    const float frame = 1f / 30;
    const float Step = 17 * frame;
    const float headImageUpRotate = 2.9f;
    const float headImageDownRotate = -2.9f;

    static readonly Vector2 headImageUpPosFix = new(0, 7);
    static readonly Vector2 headImageDownPosFix = new(0, -7);

    /// <summary>Where each picture is heading. Moves add to this, so that a late frame can't make the head wander off.</summary>
    readonly Dictionary<Node, Vector2> goals = [];

    Sequence? posSeq;
    Sequence? rotateSeq;

    Node headImageRect => Node["content/Image (1)"];
    Node headBgImageRect => Node["content/Image"];

    public void SendTallyoLog() => TallyoInfo.GetInstance().SendTallyo(TallyoKey.TeacherClick, TallyoEventID.Teacher);

    /// <summary>
    /// One round takes 4 steps of 17 frames, about 2.27 s. The moves add up to zero: from a height
    /// of 100 the goal goes to 107, 100, 93 and 100. Keep that sum, or the head climbs or sinks
    /// from round to round.
    /// </summary>
    public void RestartPosAnim()
    {
        posSeq?.Kill();
        posSeq = Node.Sequence();
        Vector2[] moves = [headImageUpPosFix, headImageDownPosFix, headImageDownPosFix, headImageUpPosFix];
        foreach (var (index, move) in moves.Index())
            posSeq.Insert(index * Step, () => HeadImageDoAnchoredPos(move.X, move.Y, Step));
        posSeq.Insert(moves.Length * Step, RestartPosAnim);
    }

    /// <summary>It rests for one step at its end, and so drifts against the bobbing.</summary>
    public void RestartRotateAnim()
    {
        rotateSeq?.Kill();
        rotateSeq = Node.Sequence();
        float[] turns = [headImageUpRotate, 0, headImageDownRotate, 0];
        foreach (var (index, degrees) in turns.Index())
            rotateSeq.Insert(index * Step, () => HeadImageDoLocalRotate(degrees, Step));
        // Rotation repeats after 5 steps and position after 4, so the two meet again after 20
        // steps, about 11.3 s.
        rotateSeq.Insert((turns.Length + 1) * Step, RestartRotateAnim);
    }

    public void HeadImageDoAnchoredPos(float x, float y, float duration)
    {
        foreach (var picture in new[] { headImageRect, headBgImageRect })
        {
            goals[picture] = goals.GetValueOrDefault(picture, picture.AnchoredPosition) + new Vector2(x, y);
            picture.TweenAnchored(goals[picture], duration).Ease(Ease.Linear);
        }
    }

    /// <summary>
    /// The degrees are targets, not additions, so no goals need storing as they do for the moves.
    /// </summary>
    public void HeadImageDoLocalRotate(float degrees, float duration)
    {
        headImageRect.TweenRotation(degrees, duration).Ease(Ease.Linear);
        headBgImageRect.TweenRotation(degrees, duration).Ease(Ease.Linear);
    }

    protected override void OnStart()
    {
        if (GlobalData.IsKeyboard)
        {
            var backdrop = Node.Require<Image>("bk/allbk");
            backdrop.Color = LoadingSplash.KeyboardShade;
            backdrop.Sprite = null;
        }

        Funnels.Send(TallyoKey.Teacher, TeacherHelp.OpenFunnel);
        TallyoInfo.GetInstance().SendTallyo(TallyoKey.TeacherEntry, TallyoEventID.Teacher);
        Node.Require<Button>("_cpwxIDBtn").OnClick.Add(SendTallyoLog);
        RestartPosAnim();
        RestartRotateAnim();
    }
}
