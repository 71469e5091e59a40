namespace Vesk.Server;

/// <summary>Describes songs of the request's instrument as the song book and the boards show them to the learner.</summary>
sealed class SongShelf(Call call)
{
    readonly World world = call.World;
    readonly Progress progress = call.Learner.ReadProgress();

    /// <param name="sum">What a board counts for the song.</param>
    public object Describe(SongLesson song, string? sum = null)
    {
        var standing = call.Worlds.StandingOf(song);
        var cover = call.Cover(song);
        return new
        {
            _id = song.Id,
            sum,
            chineseName = call.Say(song.Name),
            artist = call.Say(song.Song.Artist),
            initial = call.Say(song.Song.Initial),
            playTimes = call.PlayTimes(song),
            highestScore = progress.BestOfSong(call.Worlds, song),
            loadingDesc = call.Say(world.Tips),
            level = standing.Level.Weight.Text(),
            degree = standing.Grade.Degree,
            category = "Play",
            hint = IsNew(song) ? "New" : "",
            isPaid = progress.Owns(standing.Grade.StudyMap),
            image = cover,
            circleImage = cover,
            squareImage = cover,
            promotionImage = "",
            promotionVideo = "",
            promotionVideoId = "",
            tags = DescribeThemes(song),
        };
    }

    /// <summary>The card of a show: the song on it, and who plays it where.</summary>
    public object Describe(Show show)
    {
        var song = show.Song;
        var standing = call.Worlds.StandingOf(song);
        return new
        {
            _id = song.Id,
            chineseName = call.Say(song.Name),
            artist = call.Say(song.Song.Artist),
            playTimes = call.PlayTimes(song),
            highestScore = progress.BestOfSong(call.Worlds, song),
            level = standing.Level.Weight,
            degree = standing.Grade.Degree,
            instrumentName = song.Instrument,
            category = "Play",
            hint = IsNew(song) ? "New" : "",
            tags = DescribeThemes(song),
            image = call.Cover(song),
            promotionImage = "",
            promotionVideo = "",
            promotionVideoId = "",
            veskShowRectangleImage = call.Link(ServedPictures.AddressOf(ServedPictures.StageOf(show))),
            veskShowArtistImage = call.Link(ServedPictures.AddressOf(ServedPictures.PlayerOf(song.Instrument))),
            veskShowDescription = call.Say(show.Description),
            veskShowVideo = "",
            veskShowVideoId = show.Video.Id,
        };
    }

    static bool Has(IEnumerable<Lesson> lessons, SongLesson song) => lessons.Any(lesson => lesson.Id == song.Id);

    IEnumerable<object> DescribeThemes(SongLesson song) => world.SongBook.Themes.Where(theme => Has(theme.Songs, song))
        .Select(theme => new { displayName = call.Say(theme.Name), category = theme.Category });

    bool IsNew(SongLesson song) =>
        world.PlayMap?.Courses.Any(course => course.Categories.Contains("latest")
            && course.BadgeOn(call.Today) != "" && Has(course.Lessons, song)) == true;
}
