namespace Vesk.App.Worlds;

/// <summary>Films in which someone plays a song, at the beginning of today's strip.</summary>
public sealed class VeskShowManager : PooledStrip<VeskShowItem, Json_VeskShowPractices>
{
    public void Init(IReadOnlyList<Json_VeskShowPractices> shows) => Show(shows);

    /// <summary>Draws the eye to one show, and to no other.</summary>
    public void SwitchSelectAnima(string veskShowID)
    {
        SongBookMapPanel.SelectVeskShowID = veskShowID;
        foreach (var card in Cards)
            card.ShowSelectAnim();
    }

    protected override void Fill(VeskShowItem card, Json_VeskShowPractices record) => card.Init(record);

    protected override IEnumerable<string> PicturesOf(Json_VeskShowPractices record) =>
        [record.veskShowRectangleImage, record.image, record.veskShowArtistImage];
}
