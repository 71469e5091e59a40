/*
 * Tests how the server hands out and takes in files: lesson songs, videos, game data, chord rules,
 * the content store and uploads. Most tests write small files into the server's folders with Write
 * or WriteSong, ask for them through the App client, and compare bytes, hashes, links or status
 * codes. Lesson replies carry ids and hashes, and the bytes are then fetched in a second call.
 * Media that doesn't exist yet goes through MediaOrders, where a maker takes orders and reports
 * progress that the server passes on to the learner.
 */
using System.Net.Http.Headers;
using System.Text;

namespace Vesk.Server.Tests;

public class FileTests : ServerTest
{
    const string FirstSong = "guitar_open-morning_notes";
    /// <summary>
    /// A GUID with ten digits straight after it. Each test adds the extension, and a key can be
    /// used for one upload only.
    /// </summary>
    const string Key = "0f8fad5b-d9cb-469f-a165-70867728950e1798286400";

    [Fact]
    public void Lesson_files_come_scrambled_and_their_hash_follows_the_content()
    {
        var lessonId = App.Lessons(StudyMap, 0)[1].Text("_id");
        Answer Details() => App.TryGet("course/listOneLessonByLessonInfo/", new { lessonId, lessonType = "practice" });
        // With no song files and nobody taking orders, the lesson can't be served.
        Assert.Equal(ErrorCodes.ServerFault, Details().Code);

        WriteSong(FirstSong, "score.xml", "track.mp3");
        var before = Details().Payload;
        // The song was written without a lyric file, which shows as an empty id rather than an
        // error.
        Assert.Equal("", before.Text("lyric._id"));
        // Only the score's content changes; song.json stays the same. The tablature hash must
        // therefore come from the bytes, and the mp3 hash must not move.
        Write($"media/songs/{FirstSong}/score.xml", "another score");
        var after = Details().Payload;
        Assert.NotEqual(before.Text("tablature.hash"), after.Text("tablature.hash"));
        Assert.Equal(before.Text("mp3.hash"), after.Text("mp3.hash"));

        // Another install gets the same lodId, so the value belongs to the server and not to one
        // learner.
        Assert.Equal(App.Profile().Text("lodId"), Install().Get("staticFile/createOneLog").Text("lodId"));
        // The key for lesson files is sealed in lodId; the provisioning data in the server's
        // folder opens it.
        var fileKey = Provisioning.Read(Server.DataFolder)!.Open(Convert.FromHexString(App.Profile().Text("lodId")));
        Restart();
        // The id was handed out before the score was rewritten and before the restart, yet it must
        // still lead to the current content.
        var bytes = App.TryGet("staticFile/downloadStaticFileE", new { staticFileId = before.Text("tablature._id") }).Bytes;
        // Apply works in place, so afterwards bytes holds the readable score.
        LessonFileCodec.Apply(Encoding.UTF8.GetString(fileKey), bytes);
        Assert.Equal("another score", Encoding.UTF8.GetString(bytes));
        // The plain file must not be reachable by its path, or the scrambling would be pointless.
        Assert.Equal(404, App.Fetch($"/media/songs/{FirstSong}/score.xml").Status);
    }

    [Fact]
    public void What_is_still_being_made_is_ordered_and_the_reply_says_how_far_it_is()
    {
        // The test plays the maker: it takes orders and reports on them, while the server tells
        // learners about the results.
        var orders = new MediaOrders(Options.MediaFolder);
        var lessons = App.Lessons(StudyMap, 0);
        Answer AskForVideo() => App.TryGet("staticFile/videoWithProtectedURL", new { staticFileId = lessons[0].Text("_id") });
        Answer AskForSong() => App.TryGet("course/listOneLessonByLessonInfo", new { lessonId = lessons[1].Text("_id") });
        // Progress is read from the envelope because these replies are errors that still carry a
        // payload.
        double ProgressIn(Answer answer) => answer.Envelope.At("payload.progress").GetValue<double>();

        // While this scope is open, missing media counts as being made. Without a taker, the same
        // question gives ServerFault, as in the test above.
        using (orders.BeginTaking())
        {
            Assert.Equal(503, AskForVideo().Status);
            Assert.Equal(ErrorCodes.BeingMade, AskForSong().Code);
            Assert.Equal(0, ProgressIn(AskForSong()));
            // The song was asked for twice but is ordered once. Order makes the comparison
            // independent of the sequence of requests.
            Assert.Equal(["guitar_open-morning_notes", "hello-guitar-guitar"], orders.Take().Order());
            orders.Report("hello-guitar-guitar", 0.4);
            Assert.Equal(0.4, ProgressIn(AskForVideo()));
            orders.ReportNoRoom("hello-guitar-guitar");
            Assert.True(AskForVideo().Envelope.At("payload.lacksRoom").GetValue<bool>());

            // A still is no reason to make it at once.
            orders.Take();
            // The Take just before empties the list, so the Assert.Empty below proves that asking
            // for a still adds no order.
            Assert.Equal("", App.Get("standIn/videoStill", new { staticFileId = lessons[0].Text("_id") }).Text("protectedUrl"));
            Assert.Empty(orders.Take());

            Write("media/videos/hello-guitar-guitar.mp4", "film");
            // The still's position comes from this file beside the video, so 12.5 is expected back
            // as the second.
            Write("media/videos/hello-guitar-guitar.json", """{"seconds": 40, "still": 12.5}""");
            var still = App.Get("standIn/videoStill", new { staticFileId = lessons[0].Text("_id") });
            Assert.Equal(12.5, still.At("second").GetValue<double>());
            Assert.EndsWith("hello-guitar-guitar.mp4", AskForVideo().Payload.Text("protectedUrl"));

            // Giving up turns "being made" into a fault even while a maker is still taking orders.
            orders.GiveUp(FirstSong);
            Assert.Equal(ErrorCodes.ServerFault, AskForSong().Code);
        }
        Assert.Equal(ErrorCodes.ServerFault, AskForSong().Code);
    }

    [Theory]
    [InlineData("CN", "lyric-traditional.ksc", "lyric.ksc")]
    [InlineData("TW", "lyric-traditional.ksc", "lyric-traditional.ksc")]
    public void Lyrics_come_in_the_characters_of_the_region(string region, string otherFile, string expected)
    {
        // WriteSong stores each file's name as its content, so the hash reveals which of the two
        // lyrics was chosen.
        WriteSong(FirstSong, "lyric.ksc", otherFile);
        App.Region = region;

        var details = App.Get("course/listOneLessonByLessonInfo", new { lessonId = App.Lessons(StudyMap, 0)[1].Text("_id") });

        var hash = System.Security.Cryptography.SHA256.HashData(Encoding.UTF8.GetBytes(expected));
        // The hash in the reply is the first 16 bytes of the SHA-256, written as 32 lowercase hex
        // digits.
        Assert.Equal(Convert.ToHexStringLower(hash, 0, 16), details.Text("lyric.hash"));
    }

    [Fact]
    public void A_song_may_have_loading_tips_with_pictures()
    {
        WriteSong("guitar_hot-buns_notes", "score.xml");

        var details = App.Get("course/listOneLessonByLessonInfo", new { lessonId = App.Lessons(StudyMap, 3)[1].Text("_id") });

        // After the fixed start, each tip is a caret, its text, a hash sign and a picture name,
        // for example "^Some tip#some-picture". The plus demands at least one tip.
        Assert.Matches(@"^level1\^4(\^[^#^]+#[a-z-]+)+$", details.Text("loadingDesc"));
    }

    [Fact]
    public void Games_bring_their_data()
    {
        // A null lesson sends no id, which the last assertion uses: the server must still answer
        // with a payload of six fields.
        JsonNode Details(JsonNode? lesson) => App.Get("course/listOneLessonByLessonInfo", new { lessonId = lesson?.Text("_id") });
        var chords = App.Lessons(StudyMap, 13);
        var trainer = App.Get("game/listOneById", new { gameId = chords[1].Text("_id") });
        Assert.Equal(["Em", "E", "Am", "A"], trainer.List("payload.chords").Texts("chord"));
        Assert.Equal("type1", Details(chords[3]).Text("payload.data"));

        App.Instrument = "Keyboard";
        Array.ForEach(["C4", "D4", "E4"], key => WriteSong($"keyboard_key-{key}_notes", "track.mp3", "staff-0.png"));
        var items = Details(App.Lessons("KeyboardStudyMapPrimaryDegree", 0)[2]).List("payload");
        // D4 comes twice although one song was written for it: the lesson repeats keys, and each
        // item is built from the key's song.
        Assert.Equal(["C4", "D4", "E4", "D4"], items.Texts("name"));
        Assert.Equal("staff-0.png", App.Fetch(items[0].List("staffPngs")[0].Text("link")).Body);

        string[] rhythms = ["qqq", "hq", "qqq-hq"];
        var rhythmTrainer = App.Lessons("KeyboardStudyMapPrimaryDegree", 6)[1];
        Array.ForEach(rhythms, rhythm => WriteSong($"keyboard_rhythm-3-{rhythm}_notes", "track.mp3", "staff-0.png"));
        var item = Details(rhythmTrainer).List("payload")[0];
        // The hyphenless song name "qqq" is shown with its letters spaced out.
        Assert.Equal("q q q", item.Text("name"));
        Assert.Equal("staff-0.png", App.Fetch(item.Text("image.link")).Body);
        Assert.All(["mp3.hash", "video._id"], path => Assert.NotEmpty(item.Text(path)));

        // No clip shows what this one is about.
        string[] halves = ["eeqeeq", "qeeh", "deh", "qqde-deh"];
        Array.ForEach(halves, rhythm => WriteSong($"keyboard_rhythm-4-{rhythm}_notes", "track.mp3", "staff-0.png"));
        Assert.Empty(Details(App.Lessons("KeyboardStudyMapPrimaryDegree", 4)[5]).List("payload")[0].Text("video._id"));

        App.Instrument = "Musicality";
        var exercise = App.Lessons("MusicianStudyMap", 0)[1];
        // The other clips hold empty objects, so the 17 bars expected below can only come from
        // m0001.
        Array.ForEach(["m0003", "m0103", "m0304", "m0704", "m0903"], clip => Write($"media/exercises/{clip}.json", "{}"));
        Write("media/exercises/m0001.json", """{"bars": 17}""");
        Write("media/exercises/m0001.mp3", "track");
        Assert.Equal(17, Details(exercise).Int("payload.bars"));
        // "track" is five bytes long, and scrambling must not change the length.
        Assert.Equal(
            5,
            App.TryGet("staticFile/downloadStaticFileE", new { staticFileId = Details(exercise).Text("payload.mp3._id") })
                .Bytes.Length);
        Assert.Equal(6, Details(null).At("payload").AsObject().Count);
    }

    [Fact]
    public void A_video_address_serves_ranges_of_that_video_until_it_expires()
    {
        Write("media/videos/hello-guitar.mp4", "0123456789");
        // This second video exists, so the 403 for the swapped name comes from the link being
        // bound to its own file, not from a missing one.
        Write("media/videos/pluck.mp4", "another");
        var staticFileId = App.Lessons(StudyMap, 0)[0].Text("_id");
        var link = App.Get("staticFile/videoWithProtectedURL", new { staticFileId, expTime = 30 }).Text("protectedUrl");

        // Both ends of a range count, so 2 to 4 gives the three bytes "234".
        var part = App.Send(
            new HttpRequestMessage(HttpMethod.Get, link) { Headers = { Range = new RangeHeaderValue(2, 4) } });

        Assert.Equal(206, part.Status);
        Assert.Equal("234", part.Body);
        Assert.Equal(403, App.Fetch(link.Replace("hello-guitar", "pluck")).Status);
        // The link was asked for with expTime 30. Moving the server's clock makes it expire
        // without waiting.
        Server.AdvanceClock(TimeSpan.FromMinutes(31));
        Assert.Equal(403, App.Fetch(link).Status);
    }

    [Theory]
    [InlineData("UkuleleTunerVideo02", "", "tune-uke.mp4")]
    [InlineData("", "GuitarIntermediate", "folk-strum-guide.mp4")]
    [InlineData("", "KeyboardPrimary", "")]
    public void Without_an_id_the_mode_chooses_the_video(string tunerVideoMode, string navigationVideoMode, string file)
    {
        // Both files exist in each case, so the mode alone decides. A mode without a video gives
        // an empty address, whose file name is empty too.
        Write("media/videos/tune-uke.mp4", "film");
        Write("media/videos/folk-strum-guide.mp4", "film");
        var reply = App.Get("staticFile/videoWithProtectedURL", new { tunerVideoMode, navigationVideoMode });

        Assert.Equal(file, Path.GetFileName(reply.Text("protectedUrl")));
    }

    [Theory]
    [InlineData("Keyboard", "show-jasmine-keyboard.mp4")]
    [InlineData("Musicality", "show-jasmine-guitar.mp4")]
    public void The_sample_video_shows_the_learners_own_instrument(string instrument, string file)
    {
        // Only the expected file is written. Musicality has no version of its own in these cases
        // and gets the guitar one.
        Write($"media/videos/{file}", "film");
        App.Instrument = instrument;
        var reply = App.Get("staticFile/videoWithProtectedURL", new { staticFileId = Worlds.SampleVideoId });

        Assert.Equal(file, Path.GetFileName(reply.Text("protectedUrl")));
    }

    [Fact]
    public void Only_the_ukuleles_chord_rules_end_with_a_filler_and_the_hash_follows_the_rules()
    {
        Write("media/chords/guitar.json", """[{"chordName": "C"}]""");
        Write("media/chords/ukulele.json", """[{"chordName": "C"}]""");
        // Counts what a fresh install receives. Each file holds one rule, so 2 for the ukulele
        // means that one was added in the reply.
        int Rules(string instrumentName) =>
            Install().Get("chordRule/listByInstrumentName", new { instrumentName }).List("rules").Count;

        Assert.Equal(1, Rules("guitar"));
        Assert.Equal(2, Rules("ukulele"));

        string Hash() => App.Get("chordRule/getHashByInstrumentName").Text("hash");
        var before = Hash();
        Write("media/chords/guitar.json", """[{"chordName": "Am"}]""");
        Assert.NotEqual(before, Hash());
    }

    [Fact]
    public void The_content_store_serves_its_folder_and_nothing_else()
    {
        Write("content/android/base/ui.pak", "packed");
        var store = App.Get("systemConfig/findCOSBundle").Text("link");

        // The region in the address has no folder of its own: TW/android/base/ui.pak is read from
        // content/android/base/ui.pak.
        Assert.Equal("packed", App.Fetch($"{store}/TW/android/base/ui.pak").Body);
        // A missing file, a folder and paths that climb out look alike from outside. The steps up
        // are percent-encoded because a client resolves a plain "../" before sending.
        Assert.All(
            [
                "base/missing.pak",
                "base",
                "..%2F..%2Fdata%2Fkeys.json",
                "..%5C..%5Cdata%5Ckeys.json",
                "%2e%2e/%2e%2e/data/keys.json",
            ],
            path => Assert.Equal(404, App.Fetch($"{store}/CN/android/{path}").Status));
    }

    [Fact]
    public void Uploads_are_known_by_their_bytes_and_never_overwritten()
    {
        // FF D8 FF is how a JPEG begins. It is uploaded under a .png name, and is later served as
        // image/jpeg because the bytes decide.
        byte[] jpeg = [0xFF, 0xD8, 0xFF, 1, 2];
        Answer Upload(string key, byte[] file) => App.Upload("upload/createOne", file, new { key });

        var link = Upload($"{Key}.png", jpeg).Payload.Text("link");

        Assert.Equal(ErrorCodes.AlreadyDone, Upload($"{Key}.png", Png).Code);
        Assert.Equal(jpeg, App.Fetch(link).Bytes);
        Assert.Equal("image/jpeg", App.Fetch(link).ContentType);
        Assert.Equal(ErrorCodes.BadFile, Upload($"{Key}.mp3", Png).Code);
        // The file starts as a real PNG and the key is new, so the 10 MiB of padding is the reason
        // for the refusal.
        Assert.Equal(ErrorCodes.BadFile, Upload($"{Key}1.png", [.. Png, .. new byte[10 << 20]]).Code);
        Assert.Equal(ErrorCodes.BadRequest, Upload($"../{Key}.png", Png).Code);
    }

    [Fact]
    public void Whoever_follows_the_link_to_a_film_that_is_gone_reads_so_on_a_page()
    {
        var link = $"/uploads/{Key}.mp4";
        // Accept decides the form of the answer: a browser gets a page, while the plain Fetch
        // below gets an error code. Both have status 404.
        var browser = new HttpRequestMessage(HttpMethod.Get, link) { Headers = { { "Accept", "text/html,*/*;q=0.8" } } };

        var page = App.Send(browser);

        Assert.Equal(404, page.Status);
        Assert.Equal("text/html", page.ContentType);
        Assert.Contains("这个页面已经失效了", page.Body);
        Assert.Equal(404, App.Fetch(link).Status);
        Assert.Equal(ErrorCodes.NotFound, App.Fetch(link).Code);
    }

    [Fact]
    public void A_file_whose_request_fails_leaves_nothing_behind()
    {
        // The trigger makes the database refuse the new avatar, so the request fails at the point
        // where the picture would be recorded.
        Query("vesk.db", "create trigger failing before update of avatar on learners begin select raise(abort, ''); end");

        Assert.Equal(ErrorCodes.ServerFault, App.Upload("user/uploadAvatarById", Png).Code);

        // Both folders must exist, since GetFiles throws for a missing one, and neither may keep
        // the received picture.
        Assert.Empty(Directory.GetFiles(Path.Combine(Server.DataFolder, "uploads")));
        Assert.Empty(Directory.GetFiles(Path.Combine(Server.DataFolder, "incoming")));
    }

    /// <summary>
    /// Writes a song whose files contain their own names, plus a song.json that maps each name to
    /// itself. Names must differ, because ToDictionary throws on duplicates.
    /// </summary>
    void WriteSong(string name, params string[] files)
    {
        Array.ForEach(files, file => Write($"media/songs/{name}/{file}", file));
        Write(
            $"media/songs/{name}/song.json",
            System.Text.Json.JsonSerializer.Serialize(new { files = files.ToDictionary(file => file) }));
    }
}
