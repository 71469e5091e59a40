/*
 * Draws the score in miniature on the slider's background, together with bands for stretches of
 * time. CreateThumbnail takes its bars from Tablature.Parts and notes them in itemList, from which
 * ClearThumbnailItem gives them back; without that call, a further score would be drawn over the
 * old one. Across, places are shares of the whole length; downwards, each string has a lane.
 */
using Vesk.App.Notation;

namespace Vesk.App.Practice;

// The miniature of the score, and the marks of the teaching videos.
public sealed partial class SliderController
{
    const float GuitarLane = 13.333333f;
    const float UkuleleLane = 20;

    static readonly Color MuteColor = Color.FromBytes(0, 189, 255);

    readonly List<Node> itemList = [];
    Node backgroundRtf = null!;

    public void CreateThumbnail(MusicXML xml)
    {
        // The score may come before InitAwake has run, which sets backgroundRtf.
        if (practiceM is null)
            InitAwake();
        foreach (var note in xml.notes.Where(note => note.noteId >= 0 && !note.isResets))
        {
            var color = VeskTools.GetNoteColor(note);
            var top = note._string;
            var bottom = note._string;

            // A knock has no string; the roll draws it over these.
            if (note.isPercussive)
            {
                top = 1;
                bottom = GlobalData.IsGuitar ? 3 : 2;
            }
            // Parts of a chord or left mute stretch this one bar over their strings; other notes
            // at the same place get bars of their own.
            foreach (var other in note.samePosXNoteList)
            {
                if (other.IsPartOfChord || other.IsPartOfLeftMute)
                {
                    color = other.IsPartOfChord ? VeskTools.GetChordColor(xml.harmonyList[other.harmonyId].root_step) : MuteColor;
                    top = Math.Min(top, other._string);
                    bottom = Math.Max(bottom, other._string);
                }
                else
                {
                    CreateThumbnailItem(xml, other, other._string, other._string, VeskTools.GetNoteColor(other));
                }
            }
            CreateThumbnailItem(xml, note, top, bottom, color);
        }
    }

    public void ClearThumbnailItem()
    {
        foreach (var item in itemList)
            Tablature.Parts.Return(item);
        // Keeps a later call from returning the same items twice.
        itemList.Clear();
    }

    public void CreateVideoWidth(float startShowTime, float endShowTime)
    {
        var band = Tablature.CracteObject(backgroundRtf, "_videoWidth");
        Span(band, startShowTime / practiceM.songLengthInSeconds, endShowTime / practiceM.songLengthInSeconds);
        // First among its siblings, so the note bars lie over it.
        band.SiblingIndex = 0;
    }

    // Anchors give the place, so that the bar may change its width with the window.
    static void Span(Node node, float from, float to)
    {
        node.SetAnchors(0, from, to);
        node.X = 0;
        node.SizeDelta = node.SizeDelta with { X = 0 };
    }

    void CreateThumbnailItem(MusicXML xml, Note_Node note, int topString, int bottomString, Color color)
    {
        var beats = (float)xml.GetMeasureCount() * xml.beats;
        // With 10 measures of 4 beats, offset 1 in measureId 2 is beat 9 of 40; a width of 2 gives
        // the anchors 0.225 and 0.275.
        var onset = note.xOffset + note.measureId * xml.beats;
        var lane = GlobalData.IsGuitar ? GuitarLane : UkuleleLane;
        var item = Tablature.Parts.Take(backgroundRtf, "_thumbnailItem");
        // Strings count from 1 at the top: 2 to 4 start one lane down and are three lanes high.
        item.Y = -lane * (topString - 1);
        item.SizeDelta = new(0, lane * (bottomString - topString + 1));
        Span(item, onset / beats, (onset + note.GetNoteWidth()) / beats);
        item.Require<Image>().Color = color;
        itemList.Add(item);
    }
}
