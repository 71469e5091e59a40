using System.Globalization;

namespace Vesk.Server;

/// <summary>The song book: its columns, the playlist of the day, search, and the learner's favourites.</summary>
static class SongBookOperations
{
    const int SongsOfTheDay = 6;
    const int SongsOfOwnLevel = 3;
    const int MaxResults = 20;

    /// <summary>Passed songs of one level, or of harder ones, that count like a finished station of that level.</summary>
    const int SongsLikeAStation = 3;

    public static IEnumerable<Operation> All =>
    [
        Operation.Get("tag/getFirstThreeColumns", DescribeColumns),
        Operation.Get("tag/getTodaysPlaylist", call => new { todaysPlaylist = TodaysPlaylist(call, new SongShelf(call)) }),
        Operation.Get("practice/search", Search),
        Operation.Get("practice/getFavorites", ListFavourites),
        Operation.Post("practice/toggleFavorite", ToggleFavourite),
    ];

    /// <summary>A tag without songs of its own stands for the first one of the playlist.</summary>
    static object DescribeColumns(Call call)
    {
        var book = call.World.SongBook;
        var shelf = new SongShelf(call);
        var playlist = TodaysPlaylist(call, shelf);
        return new
        {
            hotTags = book.HotTags.Concat(book.Themes).Select(tag => new
            {
                _id = tag.Id,
                category = tag.Category,
                displayName = call.Say(tag.Name),
                practiceCount = tag.Songs.Count,
                practice = tag.Songs switch
                {
                    [] => playlist[0].practice,
                    [var only] => shelf.Describe(only),
                    _ => new { },
                },
            }),
            todaysPlaylist = playlist,
            singleTutorials = book.Tutorials.Select(song => shelf.Describe(song)),
            veskShowPractices = ShowsOfTheDay(call).Select(shelf.Describe),
        };
    }

    /// <summary>The show to which learners are invited by mail, and one of the others.</summary>
    static IEnumerable<Show> ShowsOfTheDay(Call call)
    {
        var shows = call.World.SongBook.Shows;
        return shows.Count < 3 ? shows : [shows[0], shows[1 + DateOf(call).DayNumber % (shows.Count - 1)]];
    }

    /// <summary>
    /// Some songs for how far the learner is, some of one theme that are no harder, and the theme after it as a tag. All take turns
    /// by the day.
    /// </summary>
    static List<PlaylistItem> TodaysPlaylist(Call call, SongShelf shelf)
    {
        var themes = call.World.SongBook.Themes;
        if (themes.Count == 0)
            return [];

        var day = DateOf(call).DayNumber;
        var (round, turn) = Math.DivRem(day, themes.Count);
        var tag = themes[(turn + 1) % themes.Count];
        var progress = call.Learner.ReadProgress();
        var reachedBySongs = LevelOfPassedSongs(call, progress);
        var own = InTurn(SongsForLevel(call, progress, reachedBySongs), day * SongsOfOwnLevel);
        var chosen = own.Take(SongsOfOwnLevel).ToList();
        var reachedOnMap = LevelsOf(call).IndexOf(progress.LevelIn(call.Grade));
        var reached = Math.Max(reachedOnMap, reachedBySongs);
        var others = themes[turn].Songs.Where(song => LevelOf(call, song) <= reached)
            .ExceptBy(chosen.Select(song => song.Id), song => song.Id).ToList();
        chosen.AddRange(InTurn(others, round * (SongsOfTheDay - SongsOfOwnLevel)).Take(SongsOfTheDay - SongsOfOwnLevel));

        // Of some themes there are few songs or none.
        var songs = chosen.Concat(own).DistinctBy(song => song.Id).Take(SongsOfTheDay);
        return
        [
            .. songs.Select(song => new PlaylistItem("practice", song.Id, shelf.Describe(song), new { })),
            new PlaylistItem("tag", tag.Id, new { }, DescribeTag(call, tag)),
        ];
    }

    /// <summary>
    /// Songs of the last level of which a station is finished, since what comes next is still to be learnt, or of the one that passed
    /// songs have reached. Where these are few, the level below counts too; for a beginner the first ones of that above. Once nothing
    /// is left to learn, or songs have reached the last level, it is the whole last grade, unless beginners learn in that, too.
    /// </summary>
    static List<SongLesson> SongsForLevel(Call call, Progress progress, int reachedBySongs)
    {
        var levels = LevelsOf(call);
        var last = call.World.Grades[^1];
        List<SongLesson> Of(params Level[] some) =>
            [.. call.World.Songs.Where(song => some.Contains(call.Worlds.StandingOf(song).Level))];
        var hasLearntAll = progress.HasFinished(call.Grade.StudyMap) && progress.HasFinished(last.StudyMap);
        if (last != call.World.Grades[0] && (hasLearntAll || reachedBySongs == levels.Count - 1))
            return Of([.. last.Levels]);

        var finishedOnMap = progress.FinishedLevelIn(call.Grade) is { } finished
            ? levels.IndexOf(finished) : levels.IndexOf(call.Grade.Levels[0]) - 1;
        var own = Math.Max(0, Math.Max(finishedOnMap, reachedBySongs));
        return Of(levels[own]) is { Count: >= SongsOfTheDay } songs ? songs
            : own > 0 ? Of(levels[own - 1], levels[own])
            : [.. Of(levels[0], levels[1]).Take(SongsOfTheDay)];
    }

    /// <summary>
    /// How far a learner is who plays songs outside the study maps: the place of that level among all, and -1 before there is one.
    /// Whoever has passed every song of a level is given the next one.
    /// </summary>
    static int LevelOfPassedSongs(Call call, Progress progress)
    {
        var fromHardToEasy = call.World.Songs.Where(progress.HasPassed).Select(song => LevelOf(call, song)).OrderDescending().ToList();
        if (fromHardToEasy.Count < SongsLikeAStation)
            return -1;

        var reached = fromHardToEasy[SongsLikeAStation - 1];
        var isPlayedThrough = call.World.Songs.Where(song => LevelOf(call, song) == reached).All(progress.HasPassed);
        return isPlayedThrough ? Math.Min(reached + 1, LevelsOf(call).Count - 1) : reached;
    }

    static List<Level> LevelsOf(Call call) => [.. call.World.Grades.SelectMany(grade => grade.Levels)];

    /// <summary>The place of the song's level among all, from easy to hard.</summary>
    static int LevelOf(Call call, SongLesson song) => LevelsOf(call).IndexOf(call.Worlds.StandingOf(song).Level);

    static IEnumerable<SongLesson> InTurn(List<SongLesson> songs, int first) =>
        songs.Select((_, offset) => songs[(first + offset) % songs.Count]);

    static DateOnly DateOf(Call call) =>
        DateOnly.TryParse(call.Request["date"], CultureInfo.InvariantCulture, out var date)
        && AccountOperations.IsOperator(call, call.Learner.ReadAccount()) ? date : call.Today;

    static object DescribeTag(Call call, Tag tag) => new
    {
        _id = tag.Id,
        displayName = call.Say(tag.Name),
        catogory = tag.Category,
        desc = call.Say(tag.Description),
        image = call.Cover(tag.Songs[0]),
        circleImage = call.Cover(tag.Songs[0]),
    };

    /// <summary>
    /// Without a keyword all songs, by initial letter or strokes; else those that it finds, the best match first. Among equals they go
    /// from easy to hard, and a song comes before its versions of the same level.
    /// </summary>
    static object Search(Call call)
    {
        var fromEasyToHard = call.World.Songs.OrderBy(song => LevelOf(call, song))
            .ThenBy(song => song.Name.Simplified != WithoutRemark(song.Name.Simplified));
        var songs = call.Request["keyword"]?.Trim() is { Length: > 0 } keyword
            ? fromEasyToHard.Select(song => (Song: song, Match: Match(song, keyword))).Where(each => each.Match > 0)
                .OrderByDescending(each => each.Match).Take(MaxResults).Select(each => each.Song)
            : fromEasyToHard.OrderBy(song => PlaceOf(call.Say(song.Song.Initial)));
        var shelf = new SongShelf(call);
        return new { practices = songs.Select(song => shelf.Describe(song)) };
    }

    /// <summary>Where there are strokes, the letters of foreign titles come last.</summary>
    static int PlaceOf(string initial) => int.TryParse(initial, out var strokes) ? strokes : initial[0];

    /// <summary>
    /// The part of the title that the keyword makes up; less than any title for the remark behind it, still less where each word
    /// stands in the title or with the artist, and else 0.
    /// </summary>
    static float Match(SongLesson song, string keyword)
    {
        bool IsInAny(IEnumerable<string> texts) => texts.Any(text => Names.IsFound(text, keyword));
        if (IsInAny(song.Name.Wordings.Select(WithoutRemark)))
            return (float)keyword.Length / WithoutRemark(song.Name.Simplified).Length;
        if (IsInAny(song.Name.Wordings))
            return 0.002f;

        // A card reads "title - artist", and whoever types that has "title -" for a moment.
        var words = $"{keyword} ".Replace(" - ", " ").Split();
        string[] texts = [.. song.Name.Wordings, .. song.Song.Artist.Wordings];
        return words.All(word => texts.Any(text => Names.IsFound(text, word))) ? 0.001f : 0;
    }

    /// <summary>The title without what tells the versions of a tune apart.</summary>
    static string WithoutRemark(string name) => name.Split('（')[0];

    static object ToggleFavourite(Call call) =>
        new { isFavorited = call.Switch(Mark.Favourite, call.Lesson("practiceId"), "isFavorited") };

    /// <summary>A song with a lesson film stands in both lists.</summary>
    static object ListFavourites(Call call)
    {
        var shelf = new SongShelf(call);
        var favourites = Enumerable.Reverse(call.Learner.Marks.All(Mark.Favourite))
            .Select(call.Worlds.FindLesson).OfType<SongLesson>().Where(song => song.Instrument == call.World.Instrument)
            .DistinctBy(song => song.Song.Key).ToList();
        var taught = call.World.SongBook.Tutorials.Select(tutorial => tutorial.Song.Key).ToHashSet();
        return new
        {
            normalPractices = favourites.Select(song => shelf.Describe(song)),
            singleTutorials = favourites.Where(song => taught.Contains(song.Song.Key)).Select(song => shelf.Describe(song)),
        };
    }

    sealed record PlaylistItem(string playItemType, string playItemId, object practice, object tag);
}
