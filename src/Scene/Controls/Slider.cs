/*
 * Turns a pointer's place along a track into a number and shows that number by anchors or by an
 * image's fill. A press or drag goes through NormalizedValue and Value to Set, which limits,
 * stores, shows and then reports. Outside the scene, values and bounds are only stored, and
 * OnEnable shows the result without a report. Reading Value applies the limits at that moment.
 */
using System.Numerics;

namespace Vesk.Scene;

/// <summary>
/// Axis compares by this order: both horizontal directions must come before BottomToTop.
/// </summary>
public enum SliderDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom }

/// <summary>A control for a number in a range. Its fill and its handle each move within their parent.</summary>
public class Slider : Control, IDragHandler
{
    /// <summary>
    /// May lie outside the range if it was set outside the scene, so read it through Value.
    /// </summary>
    float value;
    /// <summary>
    /// How far from the handle's anchor it was pressed, in the track's space; it keeps the handle
    /// from jumping. Pressed at 104 with the anchor at 100, it is 4, and a drag to 124 on a track
    /// of 200 from 0 gives 0.6.
    /// </summary>
    Vector2 grip;

    public float MinValue { get; set => ChangeRange(ref field, value); }

    public float MaxValue { get; set => ChangeRange(ref field, value); } = 1;

    public bool WholeNumbers { get; set; }

    /// <summary>A real change is reported inside the call, also on a hidden slider and from within a listener.</summary>
    public float Value { get => Limit(value); set => Set(value, reports: true); }

    /// <summary>The value as a share of the range.</summary>
    [NotCopied]
    public float NormalizedValue
    {
        get => MaxValue > MinValue ? (Value - MinValue) / (MaxValue - MinValue) : 0;
        set => Value = float.Lerp(MinValue, MaxValue, value);
    }

    public SliderDirection Direction { get; set; }

    public Node? Fill { get; set; }

    public Node? Handle { get; set; }

    public Signal<float> OnValueChanged { get; } = new();

    int Axis => Direction < SliderDirection.BottomToTop ? 0 : 1;

    bool IsReversed => Direction is SliderDirection.RightToLeft or SliderDirection.TopToBottom;

    Node Track => (Handle ?? Fill)?.Parent ?? Node;

    public void SetSilently(float value) => Set(value, reports: false);

    public override void OnPointerDown(PointerEvent e)
    {
        base.OnPointerDown(e);
        e.DragsAtOnce = true;
        var isOnHandle = Handle?.Contains(e.WorldPosition) == true;
        grip = isOnHandle ? e.PositionIn(Track) - (Track.Rect.Min + Track.Size * Handle!.AnchorMin) : default;
        // A press beside the handle moves the value there at once; one on the handle changes
        // nothing until it is dragged.
        if (!isOnHandle)
            OnDrag(e);
    }

    public void OnDrag(PointerEvent e)
    {
        var track = Track.Rect;
        if (!IsInteractable || track.Size[Axis] <= 0)
            return;
        var share = (e.PositionIn(Track) - grip - track.Min)[Axis] / track.Size[Axis];
        NormalizedValue = IsReversed ? 1 - share : share;
    }

    protected override void OnEnable() => ShowValue();

    void Set(float wanted, bool reports)
    {
        // A template may name the value before the range.
        if (!IsInScene)
        {
            value = wanted;
            return;
        }
        // Compares after limiting: at 1 in a range of 0 to 1, asking for 3 neither changes nor
        // reports anything.
        if (float.IsNaN(wanted) || Limit(wanted) == Value)
            return;
        value = Limit(wanted);
        ShowValue();
        if (reports)
            OnValueChanged.Raise(this, value);
    }

    void ChangeRange(ref float bound, float wanted)
    {
        // Must be read before the bound changes. At 8 in 0 to 10, a new maximum of 5 gives 5 and
        // reports it.
        var before = Value;
        bound = wanted;
        if (!IsInScene)
            return;
        value = Limit(before);
        ShowValue();
        if (value != before)
            OnValueChanged.Raise(this, value);
    }

    /// <summary>
    /// The inner Max keeps Clamp from throwing while the minimum is above the maximum; the result
    /// is then the minimum.
    /// </summary>
    float Limit(float wanted) => Math.Clamp(WholeNumbers ? MathF.Round(wanted) : wanted, MinValue, Math.Max(MinValue, MaxValue));

    void ShowValue()
    {
        var place = IsReversed ? 1 - NormalizedValue : NormalizedValue;
        Handle?.SetAnchors(Axis, place, place);
        // A filled image gets the plain share, whatever the direction. Otherwise the anchors span
        // the filled part: 0.3 from right to left runs from 0.7 to 1.
        if (Fill?.Get<Image>() is { Type: ImageType.Filled } image)
            image.FillAmount = NormalizedValue;
        else
            Fill?.SetAnchors(Axis, IsReversed ? place : 0, IsReversed ? 1 : place);
    }
}
