namespace Vesk.App.Worlds;

/// <summary>What to play today: songs and themes, which follow the shows on one strip.</summary>
public sealed class RecommendationManager : PooledStrip<RecommendationItem, Json_TodayPlay>
{
    /// <param name="shows">The cards before these, already in their place.</param>
    public void Init(IReadOnlyList<Json_TodayPlay> playlist, VeskShowManager shows)
    {
        selfContent.X = shows.selfContent.Width;
        Show(playlist);
    }

    public override void SetLayout()
    {
        base.SetLayout();
        selfContent.Parent!.Width = selfContent.X + selfContent.Width;
    }

    protected override void Fill(RecommendationItem card, Json_TodayPlay record) => card.Init(record);

    protected override IEnumerable<string> PicturesOf(Json_TodayPlay record) => [record.practice.image, record.tag.image];
}
