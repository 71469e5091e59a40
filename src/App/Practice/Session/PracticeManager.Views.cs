/*
 * Holds the parts of the panel and fits them to the instrument. FindViews fills the fields, which
 * are null until then although their types don't say so, and it must therefore run before Init.
 * Init calls InitOnAwake, which adds the row of strings below the tablature and picks the colours
 * and the help picture.
 */
namespace Vesk.App.Practice;

// The parts of the panel that the run works with.
public sealed partial class PracticeManager
{
    public Sprite? guitarHelpSprite;
    public Sprite? ukllHelpSprite;

    /// <summary>The keys of the upper right corner, from right to left.</summary>
    public Node[] needAdaptiveRightRectChilds = [];

    /// <summary>
    /// Null until InitOnAwake has loaded the row for the instrument.
    /// </summary>
    Node? stringRow;
    Node dropDownBG = null!;
    Toggle accompanyToggle = null!;
    Toggle metronomeToggle = null!;
    Toggle countDownToggle = null!;
    Node countDownBG = null!;
    Canvas countDownCanvas = null!;
    Node guideBtn = null!;

    public PracticePanel practicePanel { get; private set; } = null!;

    public PlayToggle playToggle { get; private set; } = null!;

    public LoadingImage loadingImage { get; private set; } = null!;

    public Slider performProccessSlider { get; private set; } = null!;

    public TablatureViewController tablatureVC { get; private set; } = null!;

    public ChordController chordC { get; private set; } = null!;

    public SliderController practiceProccessSliderC { get; private set; } = null!;

    public LyricManager lyricManager { get; private set; } = null!;

    public VideoInstruction videoInstructionBtn { get; private set; } = null!;

    /// <summary>The note-name switch of the settings bar.</summary>
    public Node noteNameRTF => dropDownBG["_noteNameToggle"];

    /// <summary>
    /// The switch in the corner. The one in the settings bar has the same name under another
    /// parent, so the full path tells them apart.
    /// </summary>
    Node noteNameGO => Node["Right/_noteNameToggle"];

    void FindViews()
    {
        practicePanel = Node.Require<PracticePanel>();
        playToggle = Node.Require<PlayToggle>("PlayToggle");
        loadingImage = Node.Require<LoadingImage>("_LoadingImage");
        performProccessSlider = Node.Require<Slider>("_PerformProccessSlider");
        tablatureVC = Node.Require<TablatureViewController>("TablatureView");
        chordC = Node.Require<ChordController>("_ChordChart");
        practiceProccessSliderC = Node.Require<SliderController>("_PracticeProccessSlider");
        lyricManager = Node.Require<LyricManager>();
        videoInstructionBtn = Node.Require<VideoInstruction>("_videoInstructionButton");
        guideBtn = Node["Right/_Guide"];
        // Must be found before the three switches below, which are looked up inside it.
        dropDownBG = Node["Right/dropDown/bg"];
        accompanyToggle = dropDownBG.Require<Toggle>("_accompanyToggle");
        metronomeToggle = dropDownBG.Require<Toggle>("_metronomeToggle");
        countDownToggle = dropDownBG.Require<Toggle>("countDownToggle");
        countDownBG = Node["countDownBG"];
        countDownCanvas = countDownBG.Require<Canvas>();

        // These handlers only log. The saved setting and the engine are changed by
        // AccompanyOnValueChanged and MetronomeOnValueChanged.
        accompanyToggle.OnValueChanged.Add(SendAccompanyLog);
        metronomeToggle.OnValueChanged.Add(SendMetronomeLog);
        loadingImage.PracticeManager = this;
        loadingImage.Node.Require<Text>("LoadingTitle").Value = SongName;
    }

    /// <summary>Prepares the panel for the instrument.</summary>
    void InitOnAwake()
    {
        // One name serves for both the prefab to load and the node made from it, so the node is
        // called after its instrument's row and not after whatever name loading gave it.
        var row = GlobalData.IsGuitar ? "_stringGuitar" : "_stringUKLL";
        stringRow = VeskResLoader.LoadAndInstantiate_Base($"Prefabs/UI/Practice/{row}", tablatureVC.Node["_string"]);
        (stringRow.Name, stringRow.AnchoredPosition) = (row, Vector2.Zero);
        performProccessSlider.Node.Require<Image>("Fill").Color = PracticePalette.Current.ProgressFill;
        // Both pictures may be null, in which case the key is given no sprite.
        Node.Require<Image>("Right/__helpBtn/yellow").Sprite = GlobalData.IsGuitar ? guitarHelpSprite : ukllHelpSprite;
        Logger.Log("video", $"video:{practice?.video}");
    }
}
