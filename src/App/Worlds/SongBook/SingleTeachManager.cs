namespace Vesk.App.Worlds;

/// <summary>The songs that are taught one by one.</summary>
public sealed class SingleTeachManager : PooledStrip<SingleTeachItem, Json_SingleTutorial>
{
    public void SetSingleTutorials(IReadOnlyList<Json_SingleTutorial> tutorials) => Show(tutorials);

    protected override void Fill(SingleTeachItem card, Json_SingleTutorial record) => card.Init(record);

    protected override IEnumerable<string> PicturesOf(Json_SingleTutorial record) => [record.image];
}
