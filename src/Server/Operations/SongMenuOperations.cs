namespace Vesk.Server;

/// <summary>
/// The song book's three menus: songs of a level, and of two themes. A tag that the learner puts there stays for the day.
/// </summary>
static class SongMenuOperations
{
    const int Themes = 2;

    public static IEnumerable<Operation> All =>
    [
        Operation.Get("tag/getTagsForUser", List),
        Operation.Get("tag/changeTag", Change) with { Writes = true },
    ];

    static object List(Call call)
    {
        var level = call.Request.Integer("level", 0, int.MaxValue, 0);
        var shelf = new SongShelf(call);
        return new
        {
            tags = call.World.SongBook.Themes.Count == 0
                ? []
                : ThemesOnShow(call).Prepend(LevelOnShow(call, level)).Select(tag => Describe(call, shelf, tag)),
        };
    }

    static object Describe(Call call, SongShelf shelf, Tag tag) => new
    {
        _id = tag.Id,
        displayName = call.Say(tag.Name),
        degree = tag.Degree,
        levelWeight = tag.LevelWeight,
        category = tag.Category,
        practices = tag.Songs.Where(song => IsOfLevel(call, song, tag)).Select(song => shelf.Describe(song)),
    };

    /// <summary>A practice course also repeats songs that were taught at a lower level.</summary>
    static bool IsOfLevel(Call call, SongLesson song, Tag tag)
    {
        if (tag.Category != Tag.Level)
            return true;
        var standing = call.Worlds.StandingOf(song);
        return standing.Grade.Degree == tag.Degree && standing.Level.Weight == tag.LevelWeight;
    }

    static Tag LevelOnShow(Call call, int level)
    {
        var tags = call.Grade.LevelTags.ToList();
        return Chosen(call, place: 0, tags) ?? tags.MinBy(tag => Math.Abs(tag.LevelWeight - level))!;
    }

    /// <summary>Those that the learner chose today; else two that take turns by the day.</summary>
    static List<Tag> ThemesOnShow(Call call)
    {
        var book = call.World.SongBook;
        return
        [
            .. Enumerable.Range(1, Themes).Select(place =>
                Chosen(call, place, book.Themes.Concat(book.HotTags))
                ?? book.Themes[(Themes * call.Today.DayNumber + place) % book.Themes.Count]),
        ];
    }

    static Tag? Chosen(Call call, int place, IEnumerable<Tag> tags)
    {
        var id = call.Sql.First<string>(
            $"""
             select tag from song_menus
             where learner = {call.Learner.Id} and instrument = {call.World.Instrument} and place = {place} and day = {call.Today}
             """);
        return tags.FirstOrDefault(tag => tag.Id == id);
    }

    /// <summary>
    /// Puts the appointed tag in the place of the original one, or else the next of its kind. Two that both stand there change
    /// places.
    /// </summary>
    static object Change(Call call)
    {
        var original = call.Request["originalTagId"];
        var isLevel = call.Request.OneOf("tagCategory", Tag.Level, Tag.Theme) == Tag.Level;
        var book = call.World.SongBook;
        List<Tag> onShow = isLevel ? [] : ThemesOnShow(call);
        List<Tag> tags = isLevel ? [.. call.Grade.LevelTags] : [.. book.Themes];
        var next = call.Request["appointedTagId"] is { } appointed
            ? tags.Concat(book.HotTags).FirstOrDefault(tag => tag.Id == appointed)
            : tags.Concat(tags).SkipWhile(tag => tag.Id != original).Skip(1).Concat(tags)
                .FirstOrDefault(tag => onShow.All(shown => shown.Id != tag.Id));
        if (next is null)
            throw Refusal.NotFound("tag");

        var place = isLevel ? 0 : Math.Max(onShow.FindIndex(tag => tag.Id == original), 0) + 1;
        var other = onShow.IndexOf(next);
        if (other >= 0)
            Put(call, other + 1, onShow[place - 1]);
        Put(call, place, next);
        return Describe(call, new SongShelf(call), next);
    }

    static void Put(Call call, int place, Tag tag) => call.Sql.Run(
        $"""
         insert or replace into song_menus
         values ({call.Learner.Id}, {call.World.Instrument}, {place}, {tag.Id}, {call.Today})
         """);
}
