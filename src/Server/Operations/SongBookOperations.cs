using System.Globalization;

namespace Vesk.Server;

/// <summary>
/// The song book. So far the playlist of the day and the favourite mark; columns and tags ("tag/…"), search, favourites and
/// the boards ("practice/…", "user/leaderboard") belong here too.
/// </summary>
internal static class SongBookOperations
{
    private const int SongsOfTheDay = 2;

    public static IEnumerable<Operation> All =>
    [
        Operation.Get("tag/getTodaysPlaylist", TodaysPlaylist),
        Operation.Post("practice/toggleFavorite", call =>
            new { isFavorited = call.Learner.Marks.Flip(Mark.Favourite, call.Lesson("practiceId").Id) }),
    ];

    /// <summary>Two songs of one theme, and the theme after it as a tag; the themes take turns by the day.</summary>
    private static object TodaysPlaylist(Call call)
    {
        var themes = call.World.SongBook.Themes;
        if (themes.Count == 0)
        {
            return new { todaysPlaylist = Array.Empty<object>() };
        }

        var (round, turn) = Math.DivRem(DateOf(call).DayNumber, themes.Count);
        var songs = themes[turn].Songs;
        var tag = themes[(turn + 1) % themes.Count];
        var progress = call.Learner.ReadProgress();
        var chosen = songs.Take(SongsOfTheDay).Select((_, offset) => songs[(round * SongsOfTheDay + offset) % songs.Count]);
        var items = chosen.Select(song => new PlaylistItem("practice", song.Id, DescribeSong(call, progress, song), new { }));
        return new { todaysPlaylist = items.Append(new PlaylistItem("tag", tag.Id, new { }, DescribeTag(call, tag))) };
    }

    private static DateOnly DateOf(Call call) =>
        DateOnly.TryParse(call.Request["date"], CultureInfo.InvariantCulture, out var date)
        && AccountOperations.IsOperator(call, call.Learner.ReadAccount()) ? date : call.Today;

    private static object DescribeTag(Call call, Tag tag) => new
    {
        _id = tag.Id,
        displayName = call.Say(tag.Name),
        catogory = tag.Category,
        desc = call.Say(tag.Description),
        image = call.Cover(tag.Id),
        circleImage = call.Cover(tag.Id),
    };

    private static object DescribeSong(Call call, Progress progress, SongLesson song)
    {
        var world = call.Worlds.WorldOf(song);
        var home = call.Worlds.HomeOf(song);
        var grade = home?.Grade ?? world.Grades[0];
        var cover = call.Cover(song.Id);
        bool IsAmong(IEnumerable<Lesson> lessons) => lessons.Any(lesson => lesson.Id == song.Id);
        return new
        {
            _id = song.Id,
            chineseName = call.Say(song.Name),
            artist = call.Say(song.Song.Artist),
            playTimes = call.PlayTimes(song),
            highestScore = progress.Best(song),
            loadingDesc = call.Say(world.Tips),
            level = (home?.Difficulty ?? 1).Text(),
            degree = grade.Degree,
            category = "Play",
            hint = world.PlayMap?.Courses.Any(course => course.Categories.Contains("latest") && IsAmong(course.Lessons)) == true
                ? "New"
                : "",
            isPaid = progress.Owns(grade.StudyMap),
            image = cover,
            circleImage = cover,
            squareImage = cover,
            promotionImage = "",
            promotionVideo = "",
            promotionVideoId = "",
            tags = world.SongBook.Themes.Where(theme => IsAmong(theme.Songs))
                .Select(theme => new { displayName = call.Say(theme.Name), category = theme.Category }),
        };
    }

    private sealed record PlaylistItem(string playItemType, string playItemId, object practice, object tag);
}
