/*
 * Marks songs as favourites through server requests, plays one from the album and checks that the
 * back button leads to the album again, where a single lesson must also be listed. Finally it
 * opens the map from there, to see that the current course is still known.
 */
using Vesk.App.Api;

namespace Vesk.Journeys;

public sealed class FavouriteJourneys : Journey
{
    static string Id => ServerInterface.getUserId();

    /// <summary>
    /// The instrument decides which panel plays the song and what its back button is called.
    /// </summary>
    [Theory]
    [InlineData("guitar", "PracticePanel", "_BackBtn")]
    [InlineData("keyboard", "PianoMusicalNotationPanel", "BackButton")]
    public void A_favourite_is_played_from_the_album_and_leads_back_to_it(string instrument, string song, string back)
    {
        Do($"sign-in {instrument}", "include learner", "run 2");
        // Three search words fill the album; Like sends a request for each practice found, and the
        // run that follows gives the replies time.
        foreach (var title in new[] { "歌", "小", "曲" })
            new Http_PracticeSearch { userId = Id, keyword = title }.Send(reply => reply.practices.ForEach(Like));
        Do($"""
            run 2
            tap UserName
            wait ProfilePanel
            run 1
            tap CollectionBtn
            wait CollectionPanel
            run 2
            tap SongToggle
            run 1
            tap Content/Song
            wait {song}
            run 2
            tap {back}
            wait CollectionPanel
            run 1
            tap SingleTeachingToggle
            run 1
            tap Close
            wait ProfilePanel
            run 1
            tap CollectionBtn
            wait CollectionPanel
            run 1
            see "茉莉花"
            """);

        // A notification can lead from here to a course, whose lessons are then the current ones again.
        App.OpenMap();
        Do("wait StudyMapPanel");
        // The map data must match the map that is shown; data left over from the album would
        // differ.
        Assert.Equal(App.Playground.MapName, App.Playground.GetMapData()!.mapName);

        static void Like(Json_SongInfo found) => new PracticeToggleFavorite { userId = Id, practiceId = found._id }.Send();
    }
}
