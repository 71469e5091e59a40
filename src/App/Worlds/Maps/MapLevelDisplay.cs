/*
 * Shows the current section of a long map and lets the learner drag to another. OnCreate finds the
 * nodes and hooks up the pointer events, so it must run before Init, which takes the sections from
 * the dragger and draws the sector. The dragger calls OnSnap when scrolling changes the section.
 * In the other direction, a press notes the starting point, dragging picks a section from it, and
 * release scrolls the dragger's content, which turns the dial through OnSnap again.
 */
namespace Vesk.App.Worlds;

/// <summary>
/// The dial beside a long map. Its sector turns with the section in view; while its middle is held, a frame shows which section
/// the pointer has reached, and letting go scrolls there.
/// </summary>
public sealed class MapLevelDisplay : VeskElement
{
    const float DragOneLvDistance = 50;
    const float OpeningSeconds = 0.3f;
    const float ScrollSeconds = 0.5f;

    /// <summary>Names the map in the log.</summary>
    public string practiceOrPerform = "";

    DragAndNotifyStep dragger = null!;
    RawImage sector = null!;
    Text lvButtonLabel = null!;
    Node lvBGFrame = null!;
    Text lvBGFrameLabel = null!;
    float stepAngle;
    float pressHeight;
    int pressLevel;
    double pressTime;
    /// <summary>
    /// Null until the pointer is dragged, so a plain press and release does not scroll.
    /// </summary>
    int? picked;

    float ClosedWidth => Node["lv_frame_start_width"].Width;

    float OpenWidth => Node["lv_frame_end_width"].Width;

    public void Init(DragAndNotifyStep dragger)
    {
        this.dragger = dragger;
        var count = dragger.GetLocations().Count;
        // Without sections the dial is hidden and Init ends early, as OnSnap would read from an
        // empty list.
        Node.Active = count > 0;
        if (count == 0)
            return;
        stepAngle = 360f / count;
        sector.Texture = InitSector((int)MathF.Ceiling(sector.Node.Width), count);
        OnSnap(dragger.GetCurrentLvIndex());
    }

    public void OnSnap(int level)
    {
        lvButtonLabel.Value = dragger.GetLocations()[level].text;
        // With four sections a step is 90 degrees, so level 2 turns the sector to -180.
        sector.Node.Rotation = -level * stepAngle;
    }

    /// <summary>A white wedge for one of so many sections, from twelve o'clock on.</summary>
    public static Texture InitSector(int side, int sections)
    {
        var texture = new Texture(side, side);
        var pixels = new Color[side * side];
        var radius = side / 2f;
        for (var i = 0; i < pixels.Length; i++)
        {
            var (dx, dy) = (i % side + 0.5f - radius, i / side + 0.5f - radius);
            // Atan2 takes dx first, so the turn is 0 along positive dy and grows towards positive
            // dx; adding 1 before the remainder brings negative angles into 0 to 1. With four
            // sections, a point at dx 10, dy 10 has turn 0.125 and is white, while dx -10, dy 0
            // has 0.75 and stays clear.
            var turn = (MathF.Atan2(dx, dy) / MathF.Tau + 1) % 1;
            pixels[i] = dx * dx + dy * dy < radius * radius && turn < 1f / sections ? Color.White : Color.Clear;
        }
        texture.SetPixels(pixels);
        return texture;
    }

    protected override void OnCreate()
    {
        sector = Node.Require<RawImage>("_sector");
        lvButtonLabel = Node.Require<Text>("_Text");
        lvBGFrame = Node["lv_bg_frame"];
        lvBGFrameLabel = lvBGFrame.Require<Text>("lv_label");
        var events = Node.Require<UIDragEvent>("fk");
        events.SetPressDownEvent(OnPressDown);
        events.SetDragEvent(OnDrag);
        events.SetPressUpEvent(OnPressUp);
    }

    void OnPressDown()
    {
        pressTime = Clock.Time;
        pressHeight = PointerHeight();
        pressLevel = dragger.GetCurrentLvIndex();
        picked = null;
        lvBGFrameLabel.Value = lvButtonLabel.Value;
        OpenLvBGFrame(true);
    }

    void OnDrag()
    {
        // Counted from the press, not from the last event. The cast cuts towards zero: 120 units
        // down is 2 sections on, and less than 50 either way is none.
        var steps = (int)((pressHeight - PointerHeight()) / DragOneLvDistance);
        picked = Math.Clamp(pressLevel + steps, 0, dragger.GetLocations().Count - 1);
        lvBGFrameLabel.Value = dragger.GetLocations()[picked.Value].text;
    }

    void OnPressUp()
    {
        OpenLvBGFrame(false);
        var milliseconds = (long)((Clock.Time - pressTime) * 1000);
        new LogRequest("CourseNavDuration").set("context", practiceOrPerform).set("duration", milliseconds).send();
        // A unit beyond its beginning the section counts as reached.
        if (picked is { } level)
            dragger.Node.TweenY(dragger.GetLocations()[level].pos + 1, ScrollSeconds);
    }

    void OpenLvBGFrame(bool isOpen)
    {
        app.audioManager.PlaySFX(Node.Require<AudioSource>("fk").Clip);
        lvBGFrame.KillTweens();
        lvBGFrame.Active = true;
        // The frame is switched off when the closing tween has finished, so that its shrinking can
        // be seen.
        lvBGFrame.TweenSize(lvBGFrame.Size with { X = isOpen ? OpenWidth : ClosedWidth }, OpeningSeconds)
            .OnComplete(() => lvBGFrame.Active = isOpen);
    }

    float PointerHeight() => Stage.Screen.ToWorld(Input.Current.PointerPosition).Y;
}
