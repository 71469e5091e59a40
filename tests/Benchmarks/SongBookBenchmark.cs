/*
 * Fills the song book of the running app with made-up songs, 500 to a list, and measures opening
 * it, searching it and moving it. Times are a frame's own cost, with the pixels' share taken off.
 * The app is first brought to the page by signing in and tapping; the searches and movements then
 * work on the page that the opening filled, so the order matters.
 */
using Vesk.App.Api;
using Vesk.App.Framework;
using Vesk.App.Worlds;
using Vesk.Scene;

namespace Vesk.Benchmarks;

/// <summary>
/// A song book with far more songs than there are: how soon it stands, how it glides, and how soon a search is answered.
/// </summary>
public sealed class SongBookBenchmark : IBenchmark
{
    const int Songs = 500;
    const int Frames = 240;

    public string Group => "songbook";

    public void Run(Report report) => DrawnApp.Show(drawn =>
    {
        var app = drawn.App;
        app.SignIn(Instrument.Guitar);
        app.Run(3);
        app.Tap("Play");
        app.Wait("SongBookMapPanel");
        app.Run(3);
        var page = SongBookMapPanel.instance!;
        // The replies are made up in advance, so creating thousands of songs doesn't count as
        // opening the page.
        var columns = Columns();
        var menus = Menus();
        drawn.Draw();

        var opening = drawn.MeasureFrame(() =>
        {
            page.Call("SetFirstThreeColumns", columns);
            page.Node.GetBelow<SongMenuManager>()!.Call("SetTagsForUser", menus);
        });
        report.AtMost("songbook.open.seconds", opening.Own / 1000, 0.3);
        report.AtMost("songbook.search.seconds", Report.MedianOfFive(() => SecondsToFind(drawn)), 0.05);

        var content = page.Node["Scroll View/Viewport/Content"];
        // Keeps each strip with the row it scrolls, looked up once so that the search doesn't
        // weigh on the measured frames.
        var strips = page.Node.GetAllBelow<IPooledStrip>()
            .ConvertAll(strip => (Strip: strip, Row: ((SongBookManagerFather)strip).selfContent));
        // Glides from 0 down to 1800 at about frame 126 and most of the way back by the last
        // frame, slowly at the turns and fastest in between.
        drawn.ReportFrames("songbook.page", report, Frames, frame => content.Y = 900 - 900 * MathF.Cos(frame / 40f));
        drawn.ReportFrames("songbook.strip", report, Frames, frame => Move(frame, -24));
        // To and fro by so little that every card keeps its song.
        var costs = drawn.ReportFrames("songbook.sway", report, Frames, frame => Move(frame, frame % 2 == 0 ? 2 : -2));
        // The median has to be 0, so a rare allocation passes but one in most frames doesn't.
        report.AtMost("songbook.sway.bytes", costs.Select(cost => cost.Bytes).Order().ElementAt(Frames / 2), 0);

        void Move(int frame, float step)
        {
            // Shares the frames out evenly among the strips: with 6 of them each gets 40 frames in
            // a row, which at a step of 24 moves it by 960. The index stays below the count
            // because the frame stays below 240.
            var (strip, row) = strips[frame * strips.Count / Frames];
            row.X += step;
            strip.CheckLimitSetItemRect();
        }
    });

    static double SecondsToFind(DrawnApp drawn)
    {
        var stage = drawn.App.Stage;
        var field = SongBookSearch.Instance!.Node;
        // Emptied and drawn once outside the measurement, so that each of the five searches starts
        // from a field without text.
        field.Require<InputField>().Text = "";
        drawn.Frame();
        return drawn.MeasureFrame(() =>
        {
            field.Require<InputField>().Text = "月";
            // Steps the stage until the result shows, so all the updates that a search needs
            // count, plus the frame that is measured after them.
            while (!field["SearchSong"].Active)
                stage.Step(1.0 / stage.TargetFrameRate);
        }).Own / 1000;
    }

    static Json_GetFirstThreeColumns Columns() => new()
    {
        hotTags = Make<Json_HotTagItem>(40, (tag, number) => tag.displayName = $"标签{number}"),
        singleTutorials = MakeSongs<Json_SingleTutorial>(),
        todaysPlaylist = [.. MakeSongs<Json_TodayPlayPractice>()
            .Select(song => new Json_TodayPlay { playItemType = "practice", practice = song })],
        veskShowPractices = MakeSongs<Json_VeskShowPractices>(),
    };

    /// <summary>
    /// Three tags with 500 songs each, the first of the category level and the other two of theme.
    /// </summary>
    static Json_GetTagsForUser Menus() => new()
    {
        tags = Make<Json_TagForUser>(3, (tag, number) =>
        {
            tag.category = number == 0 ? "level" : "theme";
            tag.displayName = "很多歌";
            tag.practices = MakeSongs<Json_TagForUserPractice>();
        }),
    };

    static List<T> MakeSongs<T>() where T : Json_AnySong, new() => Make<T>(Songs, (song, number) =>
    {
        song._id = $"{number}";
        song.chineseName = $"第{number}首歌";
        song.artist = "民歌";
        // Runs through 0.00 to 0.99 and starts again every hundred songs: number 250 gets 0.5.
        song.highestScore = number % 100 / 100f;
    });

    static List<T> Make<T>(int count, Action<T, int> fill) where T : new()
    {
        var made = new List<T>(count);
        for (var number = 0; number < count; number++)
        {
            var item = new T();
            fill(item, number);
            made.Add(item);
        }
        return made;
    }
}
