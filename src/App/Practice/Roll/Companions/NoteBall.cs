/*
 * Turns the view's refreshes and the hit messages into motion. SetPos places the ball and sizes
 * its glow by the arc's height, while the messages start the squash and the rings. Past the last
 * note of a performance, SetPos hands the glow to the DisableBallBg routine, and EndBurst restores
 * the resting look.
 */
using System.Collections;
using Vesk.App.Notation;

namespace Vesk.App.Practice;

/// <summary>
/// The ball that bounces from note to note. In a performance it glows, throws rings at hits and bursts at the end.
/// </summary>
public sealed class NoteBall : VeskMono
{
    const float heightOffest = 10;
    const float originScale = 0.5f;
    const float BurstScale = originScale * 15;
    const float GlowAlpha = 0.3f;
    const float BurstAlpha = 0.1f;
    const float BurstFadeSeconds = 0.3f;

    /// <summary>The share of what is left of a note that its ring takes to grow.</summary>
    const float ZoomShare = 0.7f;

    readonly Pulse squash = new();
    TablatureViewController view = null!;
    List<NoteBallRing> noteBallRings = [];
    Image ballBg = null!;
    Node virtualizeImage = null!;
    /// <summary>
    /// Set from the start of a burst until EndBurst, so it also tells SetPos not to start another
    /// or hide the glow.
    /// </summary>
    Node? effectGo;
    Vector2 originSize;
    float lastScale;

    public void SetPos(Vector2 pos, float heightScale, bool isPassLastNote)
    {
        Node.Y = pos.Y;
        var glow = ballBg.Node;
        if (view.Session.IsPerformance && !isPassLastNote)
        {
            EndBurst();
            // A rising ball sets the glow from its height; a falling one takes back half the
            // change. From height 1 to 0.6 the glow shrinks from 1.5 to 1.3.
            glow.SetScale(heightScale >= lastScale ? originScale + heightScale : glow.Scale.X + (heightScale - lastScale) / 2);
            glow.Active = true;
            lastScale = heightScale;
        }
        else if (glow.Active && effectGo == null)
        {
            DisableRing();
            if (view.Session.IsPerformance)
                StartRoutine(DisableBallBg());
            else
                glow.Active = false;
        }
    }

    public void DisableRing()
    {
        foreach (var ring in noteBallRings)
            ring.StopZoom();
    }

    protected override void OnCreate()
    {
        view = Node.GetAbove<TablatureViewController>()!;
        ballBg = Node.Require<Image>("_ballBg");
        virtualizeImage = Node["_virtualize"];
        originSize = Node.Size;
        noteBallRings = Node.GetAllBelow<NoteBallRing>();
        Listen<HitMsg>(OnRollHitTimeLine);
        Listen<RollHitMessage>(OnRollHitResult);
    }

    protected override void OnDisable()
    {
        EndBurst();
        foreach (var ring in noteBallRings)
            ring.Disable();
    }

    protected override void Update()
    {
        squash.Step(Clock.DeltaTime);
        Node.Height = originSize.Y - heightOffest * squash.Share;
    }

    void OnRollHitTimeLine(HitMsg _)
    {
        DisableRing();
        squash.Start(view);
    }

    void OnRollHitResult(RollHitMessage message)
    {
        if (!view.Session.IsPerformance)
            return;
        // Comes before the hit test, so a missed note also stops the rings of the note before.
        DisableRing();
        var roll = message.hitRoll;
        var blockWidth = Math.Min(roll.Node.Width, view.measureWidth);
        // Song seconds until the block's end reaches the time line, times the share: 180 units
        // left at speed 100 give 1.26.
        var time = (blockWidth + roll.Node.X - view.timeLineToRollPosX) / view.speed * ZoomShare;
        if (!roll.isHit || time <= 0)
            return;

        var width = blockWidth + view.beatWidth;
        var color = roll.noteImage.Color;
        var isMore = roll.moreRollList.Count > 0;
        foreach (var attached in roll.moreRollList)
        {
            // These rings start together, each a beat wider than the last, which leaves the widest
            // for the main note.
            RingOf(attached.note)?.StartZoom(attached.noteImage.Color, width, time, 0);
            width += view.beatWidth;
        }
        var companions = roll.note.samePosXNoteList;
        for (var i = 0; !isMore && i < companions.Count; i++)
        {
            // Companions start in turn but finish together: two of them in 0.9 seconds wait 0.3
            // and 0.6, then grow for 0.6 and 0.3.
            var delay = time * (i + 1) / (companions.Count + 1);
            RingOf(companions[i])?.StartZoom(color, width, time - delay, delay);
        }
        // Started last, so the main note wins a ring that a companion shares.
        RingOf(roll.note)?.StartZoom(color, width, time, 0);
    }

    /// <summary>
    /// String 1 takes the first ring found below the ball, so their order matters; a string without
    /// a ring gives null.
    /// </summary>
    NoteBallRing? RingOf(Note_Node note) => noteBallRings.ElementAtOrDefault(note.isPercussive ? 0 : note._string - 1);

    IEnumerator DisableBallBg()
    {
        var glow = ballBg.Node;
        effectGo = view.CracteObject(view.Node, "practiceeffectballs");
        effectGo.Position = Node.Position;
        virtualizeImage.Active = true;
        ballBg.Color = Color.White.WithAlpha(BurstAlpha);
        for (var grown = 0f; grown < 1; grown += Clock.DeltaTime)
        {
            glow.SetScale(float.Lerp(originScale, BurstScale, grown));
            yield return null;
        }
        for (var left = BurstFadeSeconds; left > 0; left -= Clock.DeltaTime)
        {
            ballBg.Color = Color.White.WithAlpha(BurstAlpha * left / BurstFadeSeconds);
            glow.SetScale(glow.Scale.X + 5 * Clock.DeltaTime);
            yield return null;
        }
        virtualizeImage.Active = glow.Active = false;
        yield return Wait.Seconds(0.5);
        EndBurst();
    }

    void EndBurst()
    {
        if (effectGo == null)
            return;
        // The routine must stop before the reset, or its next step would change the glow again.
        StopRoutine(nameof(DisableBallBg));
        effectGo.Destroy();
        effectGo = null;
        virtualizeImage.Active = ballBg.Node.Active = false;
        ballBg.Node.SetScale(originScale);
        ballBg.Color = Color.White.WithAlpha(GlowAlpha);
    }
}
