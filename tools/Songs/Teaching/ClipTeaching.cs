/*
 * Lists the terms that each clip teaches, for CourseCheck to add to what the learner knows. Of
 * picks the table by the clip's instrument. The terms are compared as plain strings with those
 * that the syllabus finds in songs, so a term spelled differently here would count as never
 * taught.
 */
using Vesk.Server;

namespace Vesk.Songs;

/// <summary>
/// What a learner knows after a clip, in the terms of <see cref="Syllabus"/>. Clips that are not listed teach none.
/// </summary>
public static class ClipTeaching
{
    /// <summary>
    /// Places are written as string and fret, so "3/4" is the fourth fret of the third string,
    /// while "3/4time" is a metre. This table also serves the ukulele for clips that OnUkulele does
    /// not list.
    /// </summary>
    static readonly Dictionary<string, string[]> OnStrings = new()
    {
        ["hello-guitar"] = ["1/0", "2/0", "3/0"],
        ["hello-uke"] = ["1/0", "2/0", "3/0", "4/0"],
        ["thumb"] = ["4/0", "5/0", "6/0"],
        ["beats"] = ["length0.5", "rest"],
        ["dots"] = ["length1.5", "length3"],
        ["first-string"] = ["1/1", "1/3"],
        ["scale"] = ["1/2", "accidental"],
        ["low-strings"] = ["6/3", "5/2", "5/3", "4/2"],
        ["waltz"] = ["3/4time"],
        ["position"] = ["position5"],
        ["hammer"] = ["HammerOn", "PullOff"],
        ["slide"] = ["Slide", "3/4"],
        ["two-notes"] = ["together2"],
        ["chords"] = ["chord Em", "chord Am", "s1"],
        ["strum"] = ["s2", "s4"],
        ["roll"] = ["roll"],
        ["down-up"] = ["s8"],
        ["broken"] = ["a2", "a4", "a6", "together3"],
        ["bass-strum"] = ["b4", "wb"],
        ["folk-strum"] = ["s6"],
        ["barre"] = ["barre"],
        ["mute"] = ["PalmMute", "sm"],
        ["twelfth"] = ["position9"],
        ["bend"] = ["bend", "Vibrato"],
        ["travis"] = ["melbass"],
        ["percussive"] = ["knock", "sk"],
    };

    /// <summary>Where the ukulele's version of a clip, or its place in the course, makes a difference.</summary>
    static readonly Dictionary<string, string[]> OnUkulele = new()
    {
        ["chords"] = ["s1", "s2"],
        ["scale"] = [],
        ["sharps"] = ["accidental"],
        ["broken"] = ["u2", "u4"],
        ["waltz"] = ["3/4time", "w3", "u3"],
        ["six-eight"] = ["6/8time", "u6"],
        ["thumb-strum"] = ["b4"],
        ["two-notes"] = ["together2", "together3"],
    };

    /// <summary>
    /// Stands alone: a keyboard clip that is missing here teaches nothing, even if OnStrings lists
    /// its name.
    /// </summary>
    static readonly Dictionary<string, string[]> OnKeyboard = new()
    {
        ["hello-keys"] = ["key C4", "key D4", "key E4"],
        ["beats"] = ["rest"],
        ["five-fingers"] = ["key F4"],
        ["staff"] = ["key A4", "key B4"],
        ["move-hand"] = ["hand opens", "hand moves"],
        ["left-bass"] = ["left hand", "hands together", "key C3"],
        ["sharps"] = ["sharp", "flat", "natural", "signature"],
        ["waltz"] = ["3/4time", "length3"],
        ["thumb-under"] = ["thumb under"],
    };

    /// <summary>
    /// An entry for the ukulele replaces the one in OnStrings and is not added to it. The empty
    /// list of "scale" therefore means that the clip teaches nothing there.
    /// </summary>
    public static string[] Of(Video clip) => clip.Instrument switch
    {
        World.Keyboard => OnKeyboard.GetValueOrDefault(clip.Clip, []),
        World.Ukulele when OnUkulele.TryGetValue(clip.Clip, out var terms) => terms,
        _ => OnStrings.GetValueOrDefault(clip.Clip, []),
    };
}
