using Vesk.App.Notation;

namespace Vesk.Gallery;

/// <summary>Draws the first measure of a score as the sheet does, with its node as the staff.</summary>
public sealed class MeasureShow : Component
{
    public TextAsset Score = null!;

    protected override void OnStart()
    {
        var sheet = new SheetGeometry(new MusicXML(Score.Text), Node.Width * SheetGeometry.measuresCountOnRow, 6, hasLyric: false);
        var staff = Node.AddChild("Staff");
        staff.Pivot = new(0, 1);
        staff.Size = Node.Size;
        staff.SetAnchor(new(0, 1));
        staff.Add(new TabMeasure(sheet, 0, []));
    }
}
