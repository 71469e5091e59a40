using System.Security.Cryptography;
using System.Text;

namespace Vesk.Server.Tests;

public class MigrationTests : ServerTest
{
    [Fact]
    public void A_data_file_of_version_one_keeps_all_it_held_and_a_copy_stays()
    {
        var lesson = App.Lessons(StudyMap, 0)[1].Text("_id");
        var product = App.Get("product/listAllProductsV2").List("package.products")[0].Text("productId");
        ReplaceDataFileByVersionOne(
            $"""
             insert into learners values ('old', '23456789', '小雨', '', 'CN', '', '', 0, null, 0);
             insert into identities values ('visitor', '{HashOf(App.VisitorId)}', 'old');
             insert into runs
             values ('old', '{lesson}', 'Guitar', '{StudyMap}', 'practice', 0.75, 1, 1, 1, 9, 75, '2027-03-01', 0);
             insert into orders values ('order', '20270301abc', 'old', '{product}', 198, null, 0);
             insert into ledger values ('old', 'pickCoin', 200, 'order', 'order', 0);
             insert into marks values ('old', 'OwnedMap', '{StudyMap}', '', 0);
             """);

        Server.Resume();

        var profile = App.SignIn().Profile();
        Assert.Equal(("小雨", "0", "200"), (profile.Text("nickname"), profile.Text("avatarFrame"), Coins(App)));
        Assert.Equal("0.75", App.Lessons(StudyMap, 0)[1].Text("highestScore"));
        Assert.Equal("20270301abc", App.Get("product/listAllProductsV2").List("package.products")[^1].Text("orderInfo.orderId"));
        App.Post("address/createOne", new { orderId = "order", name = "小雨" });
        Assert.Equal([["1"]], Query("vesk.db.version-1", "pragma user_version"));
        Assert.Equal([["小雨"]], Query("vesk.db.version-1", "select nickname from learners"));
    }

    /// <summary>FirstCourses.json has the study maps as they stood before reached lessons were stored.</summary>
    [Theory]
    [InlineData("Guitar", "GuitarStudyMap")]
    [InlineData("Guitar", "GuitarStudyMapIntermediateDegree")]
    [InlineData("Ukulele", "UkuleleStudyMap")]
    [InlineData("Ukulele", "UkuleleStudyMapIntermediateDegree")]
    [InlineData("Keyboard", "KeyboardStudyMapPrimaryDegree")]
    [InlineData("Musicality", "MusicianStudyMap")]
    public void Who_learnt_in_the_first_order_keeps_all_that_was_passed_or_reached(string instrument, string map)
    {
        var lessons = JsonNode.Parse(Resource<MigrationTests>("FirstCourses.json"))!.List(map)
            .SelectMany(course => course.AsArray()).Select(key => (Key: $"{key}", Id: Ids.Of($"lesson/{map}/{key}"))).ToList();
        var learners = Enumerable.Range(0, lessons.Count + 1).Select(passed =>
            $"""
             insert into learners values ({passed}, {passed}, '', '', 'CN', '', '', 0, null, 0);
             insert into identities values ('visitor', '{HashOf($"{passed:D24}")}', {passed});
             """);
        var runs = lessons.Select((lesson, place) =>
            $"""
             insert into runs select id, '{lesson.Id}', '{instrument}', '{map}', '', 0.75, 1, 1, 1, 9, 75, '2027-03-01', 0
             from learners where cast(vesk_id as integer) > {place};
             """);
        ReplaceDataFileByVersionOne(string.Concat([.. learners, .. runs]));
        Server.Resume();

        App.SignIn().Instrument = instrument;
        var places = Enumerable.Range(0, App.Map(map).List("courses").Count)
            .SelectMany(course => App.Lessons(map, course).Select((lesson, order) => (Id: lesson.Text("_id"), course, order)))
            .ToDictionary(place => place.Id);
        var apps = Enumerable.Range(0, lessons.Count + 1).Select(passed => Install(visitorId: $"{passed:D24}").SignIn()).ToList();
        foreach (var (passed, lesson) in lessons.Index())
        {
            if (places.TryGetValue(lesson.Id, out var place))
            {
                Assert.Equal((true, "0"), See(apps[passed], place.course, place.order));
                Assert.Equal((true, "0.75"), See(apps[passed + 1], place.course, place.order));
            }
            else
            {
                // A clip may give way to another; it has no stars.
                Assert.Matches("^[a-z-]+$", lesson.Key);
            }
        }

        (bool IsOpen, string Score) See(TestClient app, int course, int order)
        {
            app.Instrument = instrument;
            var lesson = app.Lessons(map, course)[order];
            var isOpen = app.Map(map).List("courses")[course].Text("isEnabled") == "true" && $"{lesson["isEnabled"]}" == "true";
            return (isOpen, lesson.Text("highestScore"));
        }
    }

    [Fact]
    public void Who_passed_the_last_lessons_before_they_paid_for_their_stations_is_paid_once()
    {
        (string Instrument, string Map)[] grades =
        [
            ("Guitar", "GuitarStudyMap"), ("Guitar", "GuitarStudyMapIntermediateDegree"), ("Ukulele", "UkuleleStudyMap"),
            ("Ukulele", "UkuleleStudyMapIntermediateDegree"), ("Keyboard", "KeyboardStudyMapPrimaryDegree"),
            ("Musicality", "MusicianStudyMap"),
        ];
        var runs = grades.Select(grade =>
        {
            App.SignIn().Instrument = grade.Instrument;
            var last = App.Lessons(grade.Map, App.Map(grade.Map).List("courses").Count - 1)[^1].Text("_id");
            return $"insert into runs values ('old', '{last}', '', '', '', 0.75, 1, 1, 1, 9, 75, '2027-03-01', 0);";
        });
        ReplaceDataFileByVersionOne(
            $"""
             insert into learners values ('old', '23456789', '小雨', '', 'CN', '', '', 0, null, 0);
             insert into identities values ('visitor', '{HashOf(App.VisitorId)}', 'old');
             {string.Concat([.. runs])}
             """);

        Server.Resume();
        Restart();
        Assert.Equal(60, App.SignIn().Profile().Int("userAssetsInfo.biscuit"));
    }

    [Fact]
    public void A_data_file_of_a_newer_server_is_left_alone()
    {
        ReplaceDataFile("create table future (thing); pragma user_version = 999");

        Assert.Throws<InvalidDataException>(Server.Resume);
        Assert.Equal([["future"]], Query("vesk.db", "select name from sqlite_master"));
    }

    static string Resource<T>(string name) =>
        new StreamReader(typeof(T).Assembly.GetManifestResourceStream(name)!).ReadToEnd();

    static string HashOf(string visitorId) =>
        Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(visitorId)));

    void ReplaceDataFileByVersionOne(string script) =>
        ReplaceDataFile($"{Resource<LocalServer>("001.sql")}; {script}; pragma user_version = 1");

    void ReplaceDataFile(string script)
    {
        Server.Stop();
        File.Delete(Path.Combine(Server.DataFolder, "vesk.db"));
        Query("vesk.db", script);
    }
}
