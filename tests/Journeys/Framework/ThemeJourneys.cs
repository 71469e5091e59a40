/*
 * Holds the shipped theme document against the templates it dresses. For each instrument the test
 * signs in, waits for its caption, then instantiates the template behind each theme key and looks
 * up the objects that the entries name.
 */
namespace Vesk.Journeys;

/// <summary>The theme document that ships with the app.</summary>
public sealed class ThemeJourneys : Journey
{
    static readonly string[] Folders = ["panels", "widget"];

    // The app passes over an entry that names nothing, so a renamed object would lose its look unnoticed.
    [Theory]
    [InlineData(Instrument.Guitar, "Guitar")]
    [InlineData(Instrument.Ukulele, "Ukulele")]
    [InlineData(Instrument.Musicality, "Musicality")]
    [InlineData(Instrument.Keyboard, "Piano")]
    public void Every_entry_finds_its_object_and_the_top_bar_names_the_instrument(Instrument instrument, string caption)
    {
        App.SignIn(instrument);
        App.Wait(Driver.Quoted(caption));
        // The inactive parent keeps the templates off the screen while they are searched.
        var shelf = App.Stage.Root.AddChild("Shelf");
        shelf.Active = false;

        var themes = GlobalData.ReadData("themeconfigs").Members.Where(theme => theme.Key.StartsWith(Module.Of(instrument)));
        Assert.NotEmpty(themes);
        foreach (var (key, theme) in themes)
        {
            var themed = TemplateNamed(key.Split('/')[^1]).Instantiate(shelf);
            Assert.Contains(themed.GetAllBelow<ThemeIniter>(), initer => initer.Instrument == instrument);
            // "self" is left out because it is not looked up as a path among the objects below.
            Assert.All(theme["configs"].Select(entry => entry["source"].Text).Except(["self"]),
                path => Assert.NotNull(themed.Find(path)));
        }
    }

    /// <summary>
    /// Tries the folders in their order, so a panel wins over a widget of the same name. First
    /// throws if neither has a bundle, which fails the test for a theme without a template.
    /// </summary>
    static Template TemplateNamed(string name) =>
        LoadHelper.GetPrefab(Folders.Select(folder => $"{folder}/{name}")
            .First(path => ResLoader.ExistsBundle(VeskResLoader.GetBaseResPath($"prefabs/ui/{path}"))))!;
}
