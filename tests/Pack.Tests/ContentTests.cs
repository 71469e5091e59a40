using System.Numerics;
using System.Text;

namespace Vesk.Pack.Tests;

public sealed class ContentTests : IDisposable
{
    readonly Bench bench = new();

    public void Dispose() => bench.Dispose();

    [Theory]
    [InlineData("guitar/F#m.svg", "Guitar/F#m", "F#m", "guitar")]
    [InlineData("base/Covers.archive/deep/One.svg", "base/covers", "One", "base")]
    [InlineData("res/atlases/ukulele/marks.atlas/a.svg", "res/atlases/ukulele/marks", "marks/a", "ukulele")]
    [InlineData("base/Page/ground.svg", "base/page", "ground", "base")]
    [InlineData("keyboard/keys.archive/all.aliases", "keyboard/keys", "Alias", "keyboard")]
    public void A_file_lands_in_its_archive_and_module(string file, string archive, string asset, string module)
    {
        bench.Write("base/Page.xml", "<node/>").Write(file, file.EndsWith(".svg") ? Bench.Square : "Alias = card").Start();

        Assert.Equal(new Vector2(40, 20), ResLoader.LoadABWithDependencies(archive)?.Load<Texture>(asset)?.Size);
        Assert.IsType<Template>(ResLoader.LoadSync("base/page"));
        var listed = IOTools.ParseDescriptions(File.ReadAllText(bench.In("packed/android/__files.json")), [module]);
        Assert.Contains("/" + ArchiveManifest.Normalise(archive), listed.Select(entry => entry.getPath()));
    }

    [Fact]
    public void Packing_again_writes_only_what_a_change_touches()
    {
        bench.Write("base/other.svg", Bench.Square).Write("base/gone.txt", "").Write("base/scenery.svg", """
            <svg xmlns="http://www.w3.org/2000/svg" width="80" height="20">
              <image href="kit/card" x="40" width="40" height="20"/>
            </svg>
            """).Pack();
        Assert.Equal(0, bench.Pack().Written);

        File.Delete(bench.In("content/base/gone.txt"));
        var written = bench.Write("kit/card.svg", Bench.Square.Replace("FF0000", "0000FF")).Pack().Written;

        // The scenery, the manifest and the content list; the sprite itself is needed by nothing that is packed.
        Assert.Equal(3, written);
        Assert.False(File.Exists(bench.In("packed/android/base/gone")));
        Assert.False(File.Exists(bench.In("packed/android/kit/card")));
        bench.Start();
        var scenery = (Texture)ResLoader.LoadSync("base/scenery")!;
        Assert.Equal(0f, scenery.GetPixel(79, 20).A);
        Assert.Equal(Color.Rgb(0x0000FF), scenery.GetPixel(81, 20));
    }

    [Fact]
    public void What_a_power_cut_has_left_full_of_zeros_is_made_anew()
    {
        bench.Write("base/flag.svg", Bench.Square).Pack();
        foreach (var file in new[] { "packed/android", "cache" }.SelectMany(folder =>
            Directory.GetFiles(bench.In(folder), "*", SearchOption.AllDirectories)))
        {
            File.WriteAllBytes(file, new byte[new FileInfo(file).Length]);
        }

        bench.Start();

        Assert.Equal(Color.Rgb(0xFF0000), ((Texture)ResLoader.LoadSync("base/flag")!).GetPixel(1, 1));
    }

    [Fact]
    public void Scripts_and_theme_fragments_are_gathered_from_anywhere()
    {
        bench.Write("scripts/home/TopPanel.lua", "-- 首页")
            .Write("base/A.theme.json", """{"k":{"configs":[1]}}""").Write("guitar/B.theme.json", """{"k":{"configs":[2]}}""")
                .Start();

        var package = File.ReadAllBytes(bench.In("packed/android/bin/_ldata.s.z"));
        IOTools.Dec(package);

        Assert.Equal("""{"scripts":[{"fileName":"toppanel","content":"-- 首页"}]}""",
            Encoding.UTF8.GetString(IOTools.UnZipBytes(package)));
        Assert.Equal("""{"k":{"configs":[1,2]}}""", ResLoader.GetDataBundle()!.Load<TextAsset>("themeconfigs")!.Text);
    }

    [Fact]
    public void A_script_that_the_app_could_not_load_fails_the_build()
    {
        var errors = bench.Write("scripts/home/TopPanel.lua", "local a = 1\nlocal b = = 2").Pack().Errors;

        Assert.EndsWith("TopPanel.lua:2: error: unexpected symbol near '='", Assert.Single(errors));
    }

    [Fact]
    public void A_dependency_goes_with_the_last_archive_that_needs_it_but_fonts_and_widgets_stay()
    {
        const string page = "<node image='card'><node raw='base/fonts/a'/></node>";
        var stage = bench.Write("base/fonts/a.svg", Bench.Square).Write("base/A.xml", page).Write("base/B.xml", page)
            .Write("base/widget/W.xml", "<node/>").Start();

        Assert.Same(ResLoader.LoadABWithDependencies("Base/A"), ResLoader.LoadABWithDependencies("base/a"));
        var widget = ResLoader.LoadSync("base/widget/w");
        var b = (Template)ResLoader.LoadSync("base/b")!;
        Assert.Equal(1, ResLoader.CountOf("base/a"));
        Assert.Equal(2, ResLoader.CountOf("kit/card"));

        stage.Run(0.8);
        Assert.Equal(0, ResLoader.CountOf("base/b"));
        Assert.Equal(1, ResLoader.CountOf("kit/card"));

        var fonts = ResLoader.LoadABWithDependencies("base/fonts/a");
        ResLoader.UnloadBundle("base/a");
        Assert.Equal(0, ResLoader.CountOf("kit/card"));
        Assert.Same(fonts, ResLoader.LoadABWithDependencies("base/fonts/a"));
        Assert.Same(widget, ResLoader.LoadSync("base/widget/w"));
        Assert.Equal("card", b.Instantiate(stage.Root).Require<Image>().Sprite!.Texture.Name);
    }

    [Theory]
    [InlineData(true, "whole", "downloaded", null)]
    [InlineData(false, "whole", "shipped", null)]
    [InlineData(true, "cut off", "shipped", "cut off")]
    [InlineData(true, "older", "shipped", "version 0")]
    public void A_downloaded_archive_is_preferred_while_it_is_usable(bool updates, string state, string text, string? warning)
    {
        bench.Write("base/note.txt", "shipped").Start($$"""{"EnableUpdate":"{{updates}}"}""");
        var bytes = ArchiveFormat.Write([new ArchiveEntry("note", AssetKind.Text, "downloaded"u8.ToArray())]);
        if (state == "older")
            bytes[4] = 0;
        AtomicFile.Write(ResLoader.GetPersistentPathForBundle("base/note"), state == "cut off" ? bytes[..^3] : bytes);

        Assert.Equal(text, ((TextAsset)ResLoader.LoadSync("base/note")!).Text);
        Assert.Equal(warning is null ? 0 : 1, bench.Warnings.Count);
        Assert.All(bench.Warnings, line => Assert.Matches($"android/base/note.*{warning}", line));
    }

    [Theory]
    [InlineData(Instrument.Keyboard, "Home", "variant")]
    [InlineData(Instrument.Keyboard, "Shop", "base")]
    [InlineData(Instrument.Guitar, "Home", "base")]
    public void Keyboard_and_musicality_take_their_own_panel_where_they_have_one(Instrument instrument, string panel, string tag)
    {
        var stage = bench
            .Write("base/prefabs/ui/panels/Home.xml", "<node tag='base'/>")
            .Write("base/prefabs/ui/panels/Shop.xml", "<node tag='base'/>")
            .Write("keyboard/prefabs/panels/Home.xml", "<node tag='variant'/>")
            .Write("guitar/prefabs/panels/Home.xml", "<node tag='variant'/>").Start();
        GlobalData.CurrentInstrument = instrument;

        Assert.Equal(tag, VeskResLoader.LoadAndInstantiatePanel(panel, stage.Root).Tag);
    }

    [Fact]
    public void An_atlas_can_be_asked_for_again_after_it_was_dropped()
    {
        var stage = bench.Write("res/atlases/guitar/marks.atlas/a.svg", Bench.Square).Start();
        GlobalData.CurrentInstrument = Instrument.Guitar;
        ResLoader.ParseAtlas(IOTools.ParseDescriptions(File.ReadAllText(bench.In("packed/android/__files.json"))));
        var answers = new List<string?>();

        foreach (var name in new[] { "marks", "unknown", "marks" })
        {
            ResLoader.onRequestAtlas(name, atlas => answers.Add(atlas.GetSprite("a")?.Name));
            stage.Run(1);
        }

        Assert.Equal(["a", "a"], answers);
    }

    [Fact]
    public void An_object_loader_finds_its_objects_by_name_and_index()
    {
        var loader = bench.Write("base/signs.atlas/a.svg", Bench.Square).Instantiate("""
            <node><ObjectLoader><Group objects="signs, card"/><Group groupName="Own" objects="#"/></ObjectLoader></node>
            """).Require<ObjectLoader>();

        Assert.IsType<SpriteAtlas>(loader.GetObject("signs"));
        Assert.IsType<Sprite>(loader.GetObject("Group0", 1));
        Assert.Same(loader.Node, loader.GetObject("Own", "Page"));
        Assert.Null(loader.GetObject("Group0", 2));
    }
}
