/*
 * Dresses the panel for the instrument and the mode. OnCreate does the instrument's part: it adds
 * the row of strings and picks the help picture. OnModeSwitched does the mode's part and sets each
 * value outright from its flag, so calling it twice with the same flag changes nothing more.
 */
namespace Vesk.App.Practice;

/// <summary>What the panel shows, and in which colours, for the instrument and in each mode.</summary>
public sealed class ModeLook : SongPart
{
    static readonly string[] PerformanceViews =
    [
        "_performEffects", "_PerformProccessSlider", "Left/Perform_SongName", "Right/_Perfrom_hand", "Right/_noteNameToggle",
        "Right/favoritePerformToggle",
    ];

    static readonly string[] PracticeViews =
    [
        "_practiceModelBg", "TablatureView/_bg", "Left/Practice_SongName", "Right/dropDown/bg", "Right/favoritePracticeToggle",
        "_ChordChart", "_PracticeProccessSlider",
    ];

    public Sprite? guitarHelpSprite;
    public Sprite? ukllHelpSprite;

    public override void OnModeSwitched(bool isPerformance)
    {
        // The two lists are opposites: a node in one is shown just when those in the other are
        // hidden. The entries are paths below this node and have to match the node tree.
        foreach (var name in PerformanceViews)
            Node[name].Active = isPerformance;
        foreach (var name in PracticeViews)
            Node[name].Active = !isPerformance;

        var palette = PracticePalette.Current;
        // One colour goes to the panel and to the tablature's background, so that the two stay
        // alike.
        var ground = isPerformance ? palette.performanceColor : palette.practiceColor;
        Node.Require<Image>().Color = ground;
        Song.tablatureVC.Node.Require<Image>("_bg").Color = ground;
        foreach (var stripe in Node["_practiceModelBg"].GetAllBelow<Image>())
            stripe.Color = palette.practiceModelBgColor;
        foreach (var button in Node.GetAllBelow<ModeButton>())
            button.Dress(isPerformance ? palette.StageButton : PracticePalette.PracticeButton);
    }

    protected override void OnCreate()
    {
        // The same name picks the prefab and then names the new node.
        var row = GlobalData.IsGuitar ? "_stringGuitar" : "_stringUKLL";
        var strings = VeskResLoader.LoadAndInstantiate_Base($"Prefabs/UI/Practice/{row}", Song.tablatureVC.Node["_string"]);
        strings.Name = row;
        strings.AnchoredPosition = Vector2.Zero;
        Node.Require<Image>("_PerformProccessSlider/Fill").Color = PracticePalette.Current.ProgressFill;
        Node.Require<Image>("Right/__helpBtn/yellow").Sprite = GlobalData.IsGuitar ? guitarHelpSprite : ukllHelpSprite;
    }
}
