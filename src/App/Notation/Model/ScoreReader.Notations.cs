/*
 * Reads the marks inside a note's notations: ties, strokes, tuplets, techniques and articulations.
 * ReadNotations hands the larger ones to their own readers. Hammer-ons and slides work alike:
 * ReadEdges collects where the slur begins or ends, and ComesFrom looks in lastOnString for the
 * note to compare frets with. So the note's own fret and string must be read before its notations,
 * and ReadNote may put it into lastOnString only afterwards.
 */
namespace Vesk.App.Notation;

sealed partial class ScoreReader
{
    void ReadNotations(ScoreElement notations, Note_Node note)
    {
        foreach (var mark in notations.Children)
        {
            switch (mark.Tag)
            {
                case "tied":
                    ReadTie(mark, note);
                    break;
                case "brush" when mark.Attribute("type") is ("up" or "down") and var stroke:
                    note.isBrush = true;
                    note.direction = stroke == "up" ? Direction.up : Direction.down;
                    break;

                // An arpeggio that rises in pitch, as it does unless told otherwise, is a down stroke of the hand.
                case "arpeggiate":
                    note.isArpeggiate = true;
                    note.direction = mark.Attribute("direction") == "down" ? Direction.up : Direction.down;
                    break;
                case "tuplet":
                    // A note can end one tuplet and start another, so a later stop must not clear
                    // a start already seen.
                    note.hasTuplet |= mark.Attribute("type") == "start";
                    break;
                case "technical":
                    ReadTechnical(mark, note);
                    break;
                // ReadSlide takes all slide marks of the notations at once, so a second mark must
                // not run it again.
                case "slide" when !note.isSlide:
                    ReadSlide(notations, note);
                    break;
                case "articulations":
                    note.isAccent |= mark.Child("accent") != null;
                    note.isStaccato |= mark.Child("staccato") != null;
                    break;
            }
        }
    }

    static void ReadTie(ScoreElement tie, Note_Node note)
    {
        // Both tie and tied marks lead here, in whatever order they stand, so a flag is set but
        // not cleared.
        note.isTieStart |= tie.Attribute("type") is "start" or "continue";
        note.isTieStop |= tie.Attribute("type") is "stop" or "continue";
    }

    void ReadTechnical(ScoreElement technical, Note_Node note)
    {
        // One technique is kept: a hammer-on or pull-off goes before a harmonic, and that before a
        // bend. Without a fret there is nothing to compare, so the slur is passed over.
        if ((technical.Child("hammer-on") ?? technical.Child("pull-off")) != null && note.fret >= 0)
        {
            ReadHammer(technical, note);
        }
        else if (technical.Child("harmonic") != null)
        {
            note.isHarmonic = true;
        }
        else if (technical.Child("bend") != null)
        {
            note.isBend = true;
            note.bendAlter = (int)Math.Round(technical.Number("bend-alter") ?? 0);
        }
    }

    void ReadHammer(ScoreElement technical, Note_Node note)
    {
        var hammer = new Hammer_Node { fret = note.fret };
        hammer.type = ReadEdges([.. technical.ChildrenNamed("hammer-on"), .. technical.ChildrenNamed("pull-off")], hammer.types);
        // The frets decide the letter, not the tag of the mark: 7 after 5 gives H, 5 after 7 gives
        // P.
        if (EndsHere(hammer.type) && ComesFrom(note) is { } from)
            hammer.hammer_On = note.fret > from.fret ? "H" : "P";
        note.isHammer = true;
        note.hammer_On = hammer;
    }

    void ReadSlide(ScoreElement notations, Note_Node note)
    {
        var slide = new Slide_Node();
        slide.type = ReadEdges(notations.ChildrenNamed("slide"), slide.types);
        if (EndsHere(slide.type) && ComesFrom(note) is { } from)
        {
            slide.isUpSlide = note.fret > from.fret;
            slide.isDownSlide = note.fret <= from.fret;
        }
        note.isSlide = true;
        note.slide = slide;
    }

    /// <summary>The note on the same string that a slur leads from, also over a bar line.</summary>
    Note_Node? ComesFrom(Note_Node note) =>
        lastOnString.GetValueOrDefault(note._string) is { fret: >= 0 } from && from.measureId >= note.measureId - 1 ? from : null;

    /// <summary>Two marks on one note end one slur and begin the next.</summary>
    static string? ReadEdges(List<ScoreElement> marks, string?[] types)
    {
        // A stop followed by a start fills both places and returns "continue"; a lone mark returns
        // its own type. Marks beyond the array's length are left out.
        for (var index = 0; index < Math.Min(marks.Count, types.Length); index++)
            types[index] = marks[index].Attribute("type");
        return marks.Count > 1 ? "continue" : types[0];
    }

    static bool EndsHere(string? edge) => edge is "stop" or "continue";
}
