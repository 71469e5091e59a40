using Vesk.App.Practice;
using Vesk.App.Notation;

namespace Vesk.Gallery;

/// <summary>Draws a chord diagram from a shape written as players do, from the lowest string: "x32010".</summary>
public sealed class DiagramShow : Component
{
    public string Root = "";
    public string Kind = "major";
    public string Shape = "";
    public int FirstFret = 1;

    protected override void OnStart()
    {
        GlobalData.CurrentInstrument = Shape.Length == 4 ? Instrument.Ukulele : Instrument.Guitar;
        var harmony = new Harmony_Node
        {
            root_step = Root, frame_strings = Shape.Length, frame_frets = 4, first_frets = FirstFret,
        };
        harmony.kindArray[0] = Kind == "major" ? null : Kind;
        for (var i = 0; i < Shape.Length; i++)
            harmony.frame_notes[i] = char.IsDigit(Shape[^(i + 1)]) ? Shape[^(i + 1)] - '0' + 1 : 0;
        var chart = new PracticeParts().Create(Node, ChordChart.Template);
        chart.Pivot = new Vector2(0.5f);
        chart.Y = 30;
        chart.Require<ChordChart>().CreateChart(harmony, 0);
    }
}
