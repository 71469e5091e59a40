using Vesk.App.Notation;

namespace Vesk.App.Learning;

/// <summary>The first notes of a lesson's song, on the strings or the staff that lie along the wave of its card.</summary>
public sealed class LessonNotes : Component
{
    const int LeastNotes = 4;
    const float BeatWidth = 70;
    const float ChordBeatWidth = 36;
    const float LeastWidth = 34;
    const float Gap = 6;
    const float Left = 64;
    const float Right = 1050;
    const float ChordHeight = 60;
    const float ChordFont = 36;

    // Room that a block's number needs: from the block's left edge, and to the blocks on other strings.
    const float NumberWidth = 40;
    const float NumberHeight = 30;
    const float EdgeShade = 0.18f;
    const double LightEvery = 0.06;
    const double LightSeconds = 0.4;

    // Steps of the staff, counted from C0: the lowest lines of the two clefs, and the lowest note that the upper one writes.
    const int TrebleLine = 30;
    const int BassLine = 18;
    const int MiddleC = 28;

    /// <summary>Where the picture hides notes, from the card's left edge.</summary>
    public float pictureLeft, pictureRight;

    public Color openColor = Color.White;
    public Color lockedColor = Color.White;
    public Color lightColor = Color.White;

    Image[] shown = [];
    Color[] colors = [];

    /// <summary>The distance of two strings or lines.</summary>
    static float LineGap => GlobalData.CurrentInstrument switch { Instrument.Ukulele => 35, Instrument.Keyboard => 24, _ => 21 };

    static int Lines => GlobalData.CurrentInstrument switch { Instrument.Ukulele => 4, Instrument.Keyboard => 5, _ => 6 };

    public void Show(List<LessonCards.Note> notes, bool isOpen)
    {
        var beat = notes.Exists(note => note.line == 0)
            ? ChordBeatWidth
            : Math.Max(BeatWidth, LeastWidth / notes.Select(note => note.beats).DefaultIfEmpty(1).Min());
        var inView = notes.FindAll(note => notes.Count >= LeastNotes && Left + beat * (note.at + note.beats) <= Right
            && (Left + beat * (note.at + note.beats) <= pictureLeft || Left + beat * note.at >= pictureRight));
        var kind = Node.ActiveOnly(GlobalData.IsKeyboard ? "Heads" : "Blocks")!;
        var lowestLine = notes.Exists(note => note.line >= MiddleC) ? TrebleLine : BassLine;
        shown = [.. kind.CopyFirstChild(inView.Count).Select(node => node.Require<Image>())];
        colors =
        [
            .. inView.Select(note => !isOpen ? lockedColor
                : note.finger > 0 ? VeskTools.FingerColor(note.finger - 1)
                : openColor),
        ];
        foreach (var (order, note) in inView.Index())
        {
            var image = shown[order];
            image.Color = colors[order];
            if (GlobalData.IsKeyboard)
                WriteHead(image.Node, note, note.line - lowestLine);
            else
                WriteBlock(image, note, beat * note.beats - Gap, inView.Skip(order + 1).Any(next => Cuts(next, note, beat)));
            var x = Left + beat * note.at;
            image.Node.AnchoredPosition = new(x, -WaveAt(x) - LineGap * LineOf(note, lowestLine));
            image.Node.Rotation = float.RadiansToDegrees(MathF.Atan(WaveAt(x) - WaveAt(x + 1)));
        }
    }

    /// <summary>The notes light up from left to right, once.</summary>
    public void Light()
    {
        foreach (var (order, image) in shown.Index())
        {
            image.Color = lightColor;
            image.TweenColor(colors[order], LightSeconds).Delay(order * LightEvery);
        }
    }

    /// <summary>How far the wave lies below its right end.</summary>
    static float WaveAt(float x)
    {
        var share = 1 - x / 1080;
        var rest = 1 - share;
        return share * (240 * rest * rest - 60 * share * rest + 54 * share * share);
    }

    /// <summary>The string or line, counted from the top one; a chord lies on the middle of all.</summary>
    static float LineOf(LessonCards.Note note, int lowestLine) =>
        GlobalData.IsKeyboard ? Lines - 1 - (note.line - lowestLine) / 2f : note.line == 0 ? (Lines - 1) / 2f : note.line - 1;

    /// <summary>Whether the block of a later note, which lies in front, covers part of a number.</summary>
    static bool Cuts(LessonCards.Note next, LessonCards.Note note, float beat) => next.line != note.line
        && Math.Abs(next.line - note.line) * LineGap < NumberHeight
        && (next.at - note.at) * beat < Math.Min(beat * note.beats - Gap, NumberWidth);

    static void WriteBlock(Image image, LessonCards.Note note, float width, bool isCut)
    {
        var text = image.Node.Require<Text>("Text");
        image.Node.Width = width;
        image.EdgeColor = Color.Lerp(image.Color, Color.Black, EdgeShade);
        text.Value = isCut ? "" : note.text;
        if (note.line == 0)
        {
            image.Node.Height = ChordHeight;
            text.FontSize = ChordFont;
        }
        if (text.PreferredWidth > text.Node.Width)
            text.Value = "";
    }

    static void WriteHead(Node head, LessonCards.Note note, int step)
    {
        head["Stem"].Active = note.beats < 4;
        head["Hole"].Active = note.beats >= 2;
        head["Ledger"].Active = step is <= -2 or >= 10;
    }
}
