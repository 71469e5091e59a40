using Vesk.App.Api;
using Vesk.App.Framework;
using Vesk.Drive;
using Vesk.Server;

namespace Vesk.Gallery.Tests;

/// <summary>
/// Cut-outs of scenes and screens at full size, compared with those stored in Pictures. In build/pictures, "marked" has each
/// with its differences in red, and "new" those that are to be looked at.
/// </summary>
public sealed class PictureTests : IDisposable
{
    static readonly string Stored = Path.Combine(Checkout.Root, "tests", "Gallery.Tests", "Pictures");
    static readonly string Results = Path.Combine(Checkout.Root, "build", "pictures");

    readonly Driver app = new() { ContentFolder = SceneTests.Exhibits.Folder };
    readonly List<string> different = [];

    public PictureTests() => _ = SceneTests.Mistakes.Value;

    public void Dispose()
    {
        app.Dispose();
        Assert.Empty(different);
    }

    [Fact]
    public void Chord_diagrams()
    {
        Do("start --bare", "show base/gallery/diagrams", "run 1.5");
        Compare("chord-open", "x32010/_chart");
        Compare("chord-muted", "xx0231/_chart");
        Compare("chord-barre", "133211/_chart");
        Compare("chord-high", "799777/_chart");
        Compare("chord-ukulele", "2100/_chart");
    }

    [Theory]
    [InlineData("block-perfect", "")]
    [InlineData("block-miss", "tap RollShow.Missing")]
    public void A_judged_block(string name, string steps)
    {
        Do("start --bare", "show base/gallery/roll", "run 0.1", steps, "run 4");
        var grade = app.Stage.Root.GetAllBelow<Image>().Last(image => image is { Enabled: true, Node.Name: "_result" });
        Compare(name, grade.Node, 10);
    }

    [Fact]
    public void Words_and_sheet_of_a_song()
    {
        Do("sign-in", "include learner", "lesson 15 3", "play-along", "run 11");
        Compare("words", "lyricBg");
        Do("tap PlayToggle", "tap _ReadTab", "wait TablaturePanel", "run 1");
        Compare("sheet-rest", "measure0", 50);
        Compare("sheet-words", "measure1", 150);
        Compare("sheet-strums", "measure4", 50);
    }

    [Fact]
    public void A_measure_with_slides_dot_tie_and_triplet()
    {
        Do("start --bare", "show base/gallery/sheet", "run 0.5");
        Compare("sheet-rhythm", "Staff", 60);
    }

    [Fact]
    public void Staff_and_blocks_of_a_keyboard_song()
    {
        Do("sign-in keyboard", "include learner", "lesson 3 3", "run 8");
        Compare("keyboard-block", "Blocks/Block", 10);
        Do("play-along", "run 5.3");
        Compare("keyboard-staff", "Cursor", 12);
    }

    [Fact]
    public void Staff_of_an_exercise()
    {
        Do("sign-in musicality", "include learner", "exercise 11 0", "run 4");
        Compare("exercise-staff", "HeadCopy", 110);
    }

    [Fact]
    public void Goods_of_the_store()
    {
        Do("sign-in", "include learner", "run 1", "open GiftBagPanel", "run 2");
        // The first jar bobs.
        Compare("store-jar", "Jar2/Paper", 4);
        Do("tap GiftAndRecharge/Gift", "run 2");
        Compare("store-plinth", "PrimaryCourseToggle/Prices");
    }

    [Fact]
    public void Clock_of_the_profile_song_of_the_book_and_dial_of_the_albums()
    {
        app.ReachHome();
        app.Act(() => new Http_createOneActiveTime
        {
            userId = ServerInterface.getUserId(), duration = "5700", mode = "Practice",
        }.Send());
        Do("allow", "latency 0", "run 1", "tap AvatarWidget", "wait ProfilePanel", "run 4");
        Compare("profile-clock", "Clock");

        Do("tap _BackButton", "wait TopPanel", "run 1",
            "tap Play", "wait SongBookMapPanel", "run 2", "wheel 960,800 -9", "run 3");
        Compare("book-song", "SongMenuFirstManager/Records/Record/Cover");

        Do("tap IndexBtn", "wait SongBookIndexPanel", "run 1",
            "tap Albums", "wait PlayMapPanel", "run 2", "wheel 900,500 -5", "run 2");
        Compare("map-dial", "_Level");
    }

    [Fact]
    public void Tuner()
    {
        app.ReachHome();
        Do("allow", "tap TunerButton", "wait TunerPanel", "run 1", "pluck 45 30 1.2");
        Compare("tuner-high", "MatchPointer");
        Compare("tuner-string", "Peg5");
        Do("pluck 50 -40 1.2");
        Compare("tuner-low", "MatchPointer");
    }

    [Fact]
    public void Stars_of_a_result()
    {
        Do("""
            sign-in
            include learner
            lesson 0 3
            play 0.8
            wait SharePanel 60
            run 1
            tap SharePanel/BackButton
            wait ScorePanel
            run 1
            """);
        Compare("result-stars", "_Stars", 20);
    }

    [Fact]
    public void Neck_of_the_chord_trainer()
    {
        Do("sign-in", "include learner", "lesson 13 1", "run 2");
        Compare("trainer-neck", "_fills/1/fret", 120);
    }

    [Fact]
    public void Engine_of_the_train_of_chords()
    {
        Do("sign-in", "include learner", "lesson 15 4", "run 3");
        Compare("train-engine", "Engine", 20);
    }

    void Do(params string[] steps) => new Script(app, Console.Out).Run(steps);

    void Compare(string name, string target, float around = 0) => Compare(name, app.Wait(target), around);

    void Compare(string name, Node part, float around)
    {
        var file = $"{name}.png";
        var taken = Path.Combine(Results, "new", file);
        var marked = Path.Combine(Results, "marked", file);
        app.Shot(taken, part, around);
        using var picture = Read(taken);
        using var stored = Read(Path.Combine(Stored, file));
        var isSame = PictureComparison.MarkDifferences(picture, stored);
        AtomicFile.Write(marked, picture.ToPng());
        if (isSame)
            File.Delete(taken);
        else
            different.Add(taken);
    }

    // One that isn't stored yet differs from anything.
    static Texture Read(string file) => File.Exists(file) ? Texture.Decode(File.ReadAllBytes(file))! : new Texture(1, 1);
}
