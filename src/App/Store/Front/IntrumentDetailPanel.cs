namespace Vesk.App.Store;

/// <summary>An instrument on the maker's bench, with a line to each part that is worth a word.</summary>
public sealed class IntrumentDetailPanel : Panel
{
    static Color Ground => GlobalData.CurrentInstrument switch
    {
        Instrument.Guitar => Color.Rgb(0x2F4A96),
        Instrument.Ukulele => Color.Rgb(0x005848),
        _ => Color.Rgb(0x8D7756),
    };

    public static void Open(Json_instrumentInfo instrument)
    {
        VeskApplication.instance.canvasManager.PushPanel(VeskPanel.InstrumentDetailPanel);
        Stage.Current.Live<IntrumentDetailPanel>()?.Init(instrument);
    }

    public override void OnOpen()
    {
    }

    public override void OnClose()
    {
    }

    void Init(Json_instrumentInfo instrument)
    {
        var content = Node["_Content"];
        var pictures = ResLoader.LoadAndInstantiate(
            $"{GlobalData.CurrentInstrument}/InstrumentDetailImgs/{instrument.brand}{instrument.model}", content);
        pictures.MoveToBack();
        Node["BG"].Require<Image>().Color = Ground;
        Node.Require<Text>("Title").Value = instrument.name;
        Node.Require<Text>("Description").Value = instrument.instrumentDetail.description;
    }
}
