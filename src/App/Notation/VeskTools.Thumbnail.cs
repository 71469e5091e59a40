/*
 * Draws a whole song as one strip, with time along the width and one row for each string.
 * CalcTabThumbnail scales the song to the fixed width, has GetRoundRect make the cells of each
 * block and copies them into the texture, clipped to the picture. StringToMidi and
 * ConvertIntDateTime are separate helpers that share no state with it.
 */
namespace Vesk.App.Notation;

public static partial class VeskTools
{
    const int ThumbnailWidth = 1800;
    const int ThumbnailHeight = 216;
    const int BlockRadius = 15;

    /// <param name="BASE">The MIDI numbers of the open strings.</param>
    public static int StringToMidi(JsonTree BASE, int strIdx, int fret) =>
        strIdx == -1 || fret == -1 ? -1 : BASE[strIdx].AsInt + fret;

    /// <param name="d">Milliseconds since 1970.</param>
    public static DateTime ConvertIntDateTime(double d) => DateTime.UnixEpoch.AddMilliseconds(d).ToLocalTime();

    /// <summary>The whole song in one strip: a rounded block for each note, one for all strings of a strummed chord.</summary>
    public static Texture CalcTabThumbnail(MusicXML xml)
    {
        var picture = new Texture(ThumbnailWidth, ThumbnailHeight);
        var row = ThumbnailHeight / (GlobalData.IsGuitar ? 6 : 4);
        // Each beat gets the same width: 50 measures of 4 beats give 1800 / 200 = 9 pixels. The
        // lower bound of 1 keeps a song without measures from dividing by zero.
        var beatWidth = (float)ThumbnailWidth / Math.Max(xml.GetMeasureCount() * xml.beats, 1);
        foreach (var note in xml.notes.Where(note => !note.isResets))
        {
            foreach (var single in note.samePosXNoteList.Where(other => !other.IsPartOfChord))
                Block(single, single._string, single._string, GetNoteColor(single));
            var chord = note.samePosXNoteList.FindAll(other => other.IsPartOfChord);
            // With the note itself appended, Min and Max have a value even when the chord is
            // empty.
            var strings = chord.Append(note).Select(member => member._string).ToArray();
            Block(note, strings.Min(), strings.Max(),
                chord is [.., var last] ? GetChordColor(xml.harmonyList[last.harmonyId].root_step) : GetNoteColor(note));
        }
        return picture;

        void Block(Note_Node note, int minString, int maxString, Color color)
        {
            var width = (int)(note.GetNoteWidth() * beatWidth);
            var block = GetRoundRect(color, Math.Max(width + width % 2, 0), row * (maxString - minString + 1), BlockRadius);
            var left = (int)((note.xOffset + xml.MeasureIndex(note.measureId) * xml.beats) * beatWidth);
            // Strings count from 1: with rows of 36 pixels, string 1 starts at y = 180 and string
            // 6 at 0.
            var bottom = ThumbnailHeight - row * maxString;
            for (var x = 0; x < Math.Min(block.GetLength(0), ThumbnailWidth - left); x++)
            {
                for (var y = Math.Max(-bottom, 0); y < Math.Min(block.GetLength(1), ThumbnailHeight - bottom); y++)
                    picture.SetPixel(left + x, bottom + y, block[x, y]);
            }
        }
    }

    /// <summary>The radius shrinks until it fits; one of 3 or less leaves the corners square.</summary>
    public static Color[,] GetRoundRect(Color c, int width, int height, int RoundRect)
    {
        var radius = Math.Min(RoundRect, (Math.Min(width, height) - 1) / 2);
        var cells = new Color[width, height];
        for (var x = 0; x < width; x++)
        {
            for (var y = 0; y < height; y++)
            {
                // Both are negative outside the corner squares. With a radius of 4, cell (0, 0)
                // gives 3 and 3, and 18 is not below 16, so it stays unset; cell (0, 1) gives 13
                // and is filled.
                var i = radius - 1 - Math.Min(x, width - 1 - x);
                var j = radius - 1 - Math.Min(y, height - 1 - y);
                if (radius <= 3 || i < 0 || j < 0 || i * i + j * j < radius * radius)
                    cells[x, y] = c;
            }
        }
        return cells;
    }
}
