namespace Vesk.App.Learning;

/// <summary>
/// The teacher who waits beside the last station that the learner has reached, and hops on when the next one opens.
/// </summary>
public sealed class MapCompanion : Component
{
    const float HopHeight = 260;

    StationView? place;

    public void StandAt(Node station)
    {
        Node.AnchoredPosition = station.AnchoredPosition;
        Mark(station);
    }

    public void HopTo(Node station, float seconds)
    {
        var from = Node.AnchoredPosition;
        var to = station.AnchoredPosition;
        Node.TweenValue(0, 1, seconds, Hop).Ease(Ease.InOutSine);
        Mark(station);

        void Hop(float share) =>
            Node.AnchoredPosition = Vector2.Lerp(from, to, share) + new Vector2(0, HopHeight * MathF.Sin(share * MathF.PI));
    }

    void Mark(Node station)
    {
        place?.SetHere(false);
        place = station.Get<StationView>();
        place?.SetHere(true);
    }
}
