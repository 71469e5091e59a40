/*
 * Reads one score file and prints it as text: a line about the whole, a table of notes and a table
 * of chord symbols, with "-" where a value is missing. Run decodes the file before it writes
 * anything, so a file that can't be read gives a ContentException and no partial output.
 * PrintNotes makes the note lines with the help of Field and Techniques; Frets renders the chord
 * shapes.
 */
using Vesk.App.Notation;

namespace Vesk.Songs;

/// <summary>Prints a score as the app's reader understands it.</summary>
public static class ShowCommand
{
    public static int Run(string file, TextWriter output)
    {
        MusicXML score;
        try
        {
            // Every file is read with isUkulele off, whatever instrument it was written for.
            score = new MusicXML(MusicXML.Decode(File.ReadAllBytes(file)), isUkulele: false);
        }
        catch (Exception error) when (error is ScoreFormatException or IOException or UnauthorizedAccessException)
        {
            throw new ContentException($"{file}: {error.Message}");
        }

        // Line breaks would split the heading, whose # sets it apart from the rows. The name of
        // the file is used only if songName is null, not if it is empty.
        var title = score.songName?.ReplaceLineEndings(" ") ?? Path.GetFileName(file);
        output.WriteLine($"# {title}: {score.beats}/{score.beatType}, "
            + $"tempo {score.per_minute}, capo {score.capo}, {score.GetMeasureCount()} measures, {score.LengthSeconds:0.000} s");
        output.WriteLine("# measure onset string fret midi length techniques");
        PrintNotes(score, output);
        output.WriteLine("# chord symbols: measure onset name frets (lowest string first)");
        foreach (var chord in score.harmonyList)
        {
            output.WriteLine($"{score.MeasureIndex(chord.MeasureId) + 1,4} {score.OnsetSeconds(chord),8:0.000} "
                + $"{(chord.BuiltName == "" ? "-" : chord.BuiltName),-8} {Frets(chord)}");
        }
        return 0;
    }

    static void PrintNotes(MusicXML score, TextWriter output)
    {
        // Holds the notes that another note is tied to. They get no line of their own: if A is
        // tied to B and B to C, only A is printed, marked "tied".
        var heldOn = score.allNotes.Select(note => note.tieNote).ToHashSet();
        foreach (var note in score.allNotes.Where(note => (note.Midi != null || note.isPercussive) && !heldOn.Contains(note)))
        {
            // Measures are printed from 1. A knock shows "-" as its pitch even if the score gives
            // it one.
            var line = $"{score.MeasureIndex(note.measureId) + 1,4} {score.OnsetSeconds(note),8:0.000} "
                + $"{Field(note._string),2} {Field(note.fret),2} {Field(note.isPercussive ? null : note.Midi),3} "
                + $"{score.SoundingSeconds(note),6:0.000} {string.Join(' ', Techniques(note))}";
            output.WriteLine(line.TrimEnd());
        }
    }

    /// <summary>
    /// A comparison with null is false, so null and negative numbers both give "-", while 0, an
    /// open string, is printed.
    /// </summary>
    static string Field(int? value) => value >= 0 ? $"{value}" : "-";

    /// <summary>
    /// The frame stores each fret plus one, and 0 for a string that isn't played. Three strings
    /// with 1, 2, 0 become 0, 1, x and, reversed, "x,1,0". A frame without any value above 0 gives
    /// "-".
    /// </summary>
    static string Frets(Harmony_Node chord) => chord.frame_notes.Any(value => value > 0)
        ? string.Join(',', chord.frame_notes.Take(chord.frame_strings).Reverse()
            .Select(value => value > 0 ? $"{value - 1}" : "x"))
        : "-";

    /// <summary>
    /// All the words are made before those that apply are picked, so each must be computable for a
    /// note without that technique; hence the ?. on hammer_On and slide. The words come out in the
    /// order of this list.
    /// </summary>
    static IEnumerable<string> Techniques(Note_Node note)
    {
        (bool Applies, string Word)[] words =
        [
            (note.isHasFirngering, $"finger:{note.fingering}"),
            (note.isBrush, $"strum:{note.direction}"),
            (note.isArpeggiate, $"arpeggio:{note.direction}"),
            (note.isBrokenChord, "broken-chord"),
            (note.isHammer, note.hammer_On?.hammer_On switch { "H" => "hammer-on", "P" => "pull-off", _ => "slur" }),
            (note.isSlide, note.slide?.isUpSlide == true ? "slide:up" : note.slide?.isDownSlide == true ? "slide:down" : "slide"),
            (note.isBend, $"bend:{note.bendAlter}"),
            (note.isVibrato, "vibrato"),
            (note.isHarmonic, "harmonic"),
            (note.isPercussive, $"knock:{note.percussiveType}"),
            (note.isLeftMute, "left-mute"),
            (note.isRightMute, "palm-mute"),
            (note.isMute, "mute"),
            (note.isAccent, "accent"),
            (note.isStaccato, "staccato"),
            (note.tieNote != null, "tied"),
        ];
        return words.Where(word => word.Applies).Select(word => word.Word);
    }
}
