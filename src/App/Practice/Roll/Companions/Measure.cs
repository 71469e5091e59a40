/*
 * Draws a line for each beat, one beat width apart. Init sets the width and offset that
 * SetLocalPosition reads, so it must run first.
 */
namespace Vesk.App.Practice;

/// <summary>The bar line and the beat lines of one measure.</summary>
public sealed class Measure : Component
{
    float Xoffset;

    public void Init(TablatureViewController view)
    {
        Xoffset = view.timeLinePosX;
        Node.Width = view.measureWidth;
        for (var beat = 0; beat < view.musicData.beats; beat++)
            view.CracteObject(Node, beat == 0 ? "Boundary_line" : "Line").X = beat * view.beatWidth;
    }

    public void SetLocalPosition(int index) => Node.X = index * Node.Width + Xoffset;
}
