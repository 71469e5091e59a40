/*
 * Compares a song as arranged with what the app's readers make of its files, and yields a message
 * for each mismatch. Faults first tests the whole score (length, number of attacks, count-in, last
 * chord), then pairs attacks with strokes by index. For each pair Misread comes first, and only if
 * it finds nothing does Unplayable or OffTheKeys judge the stroke, so a stroke gives at most one
 * message. LyricFaults does the like for the lines of a lyric, against the notes of the tune.
 * Times are compared in seconds through Differs.
 */
using Vesk.App.Notation;

namespace Vesk.Songs;

/// <summary>Proves that the app reads from a song's score and lyric what was arranged, and that hands can play it.</summary>
public static class ScoreCheck
{
    /// <summary>
    /// In seconds: 1.0015 agrees with 1.000, 1.003 does not.
    /// </summary>
    const double Tolerance = 0.002;
    /// <summary>
    /// In frets, from the lowest held to the highest: 3 and 7 pass, 3 and 8 don't.
    /// </summary>
    const int WidestReach = 4;

    /// <summary>In seconds, from the start of a song to its first note, for a hand that has just started it.</summary>
    const double ShortestCountIn = 2;
    /// <summary>
    /// Pitches on the scale of the score's Midi values. From 36 to 96 are 60 semitones, which makes
    /// 61 keys with both ends allowed.
    /// </summary>
    const int LowestKey = 36;
    const int HighestKey = 96;

    /// <summary>The attacks of a score: each note that is not held over, with those that sound together with it.</summary>
    public static List<Note_Node[]> Attacks(MusicXML score) =>
    [
        .. score.allNotes.Where(note => note.Midi != null && !note.isTieStop)
            .GroupBy(note => (note.measureId, note.xOffset), (_, notes) => notes.ToArray()),
    ];

    public static IEnumerable<string> Faults(Song song, MusicXML score)
    {
        var attacks = Attacks(score);
        // Two lengths must each agree with the tune: the number of measures times their nominal
        // length, and the reader's own LengthSeconds. The message prints only the second, so if
        // the first alone is off, the two numbers shown can look alike.
        if (Differs(score.GetMeasureCount() * score.NominalMeasureSeconds, song.Tune.Seconds)
            || Differs(score.LengthSeconds, song.Tune.Seconds))
        {
            yield return $"the score lasts {score.LengthSeconds:0.000} s, the tune {song.Tune.Seconds:0.000} s";
        }
        // The && binds before the ||: the number of attacks must fit for all songs, noteTotalCount
        // only for those with strings.
        if (attacks.Count != song.Strokes.Count || song.Strings != null && score.noteTotalCount != attacks.Count)
            yield return $"the reader finds {attacks.Count} attacks and {score.noteTotalCount} to play, not {song.Strokes.Count}";

        // Needs at least one stroke. The time in the tune is scaled by the share of full speed: a
        // first note at 3 s, with Speed at half of FullSpeed, counts as 1.5 s and is reported
        // unless the band demonstrates.
        var start = song.Tune.SecondsAt(song.Strokes[0].Start) * song.Name.Speed / SongName.FullSpeed;
        if (!BandStyle.All[song.Arrangement.Band].Demonstrates && start < ShortestCountIn)
            yield return $"its first note comes after {start:0.00} s; one more bar of count-in is needed";
        if (song.Strokes[^1].Shape?.Chord is { } last && last != song.Tune.Chords[^1].Chord)
            yield return $"it ends on {last.Name}, its tune on {song.Tune.Chords[^1].Chord.Name}";

        // Stops at the shorter list, as a difference in number is reported above. After a missing
        // or extra attack the later pairs are shifted, so one gap can bring many messages; look at
        // the first.
        for (var index = 0; index < Math.Min(attacks.Count, song.Strokes.Count); index++)
        {
            var stroke = song.Strokes[index];
            // For the first stroke the index is -1, for which ElementAtOrDefault gives null: no
            // stroke before.
            var fault = Misread(song, stroke, score, attacks[index])
                ?? (song.Strings is { } strings
                    ? Unplayable(strings, stroke, song.Strokes.ElementAtOrDefault(index - 1))
                    : OffTheKeys(stroke));
            if (fault != null)
                yield return $"bar {stroke.Start / song.Tune.Bar + 1}: {fault}";
        }
    }

    public static IEnumerable<string> LyricFaults(Tune tune, string script)
    {
        var faults = new List<string>();
        // The parser's complaints go into the same list as the faults found below, and so come
        // first.
        var lines = new KSC().Parse(script, faults.Add).Add.Values;
        if (lines.Count != tune.Lyrics.Count)
            faults.Add($"the lyric has {lines.Count} lines, not {tune.Lyrics.Count}");
        foreach (var (line, words) in lines.Zip(tune.Lyrics))
        {
            // A word starts at the start of its line plus the times of the words before it, which
            // are divided by 1000 to give seconds. In a line that starts at 10 s with times of 600
            // and 400, the third word starts at 11 s.
            var starts = words.Select((_, index) =>
                line.PerLineLyricStartTimer + line.PerLinePerLyricTime.Take(index).Sum() / 1000);
            // Blanks after a word are ignored. A start has to meet the start of some note of the
            // tune, while the line has to end with its own last word.
            var fits = line.PerLineLyrics.Select(word => word.TrimEnd()).SequenceEqual(words.Select(word => word.Text))
                && line.PerLinePerLyricTime.Length == words.Length
                && starts.All(start => tune.Notes.Any(note => !Differs(start, tune.SecondsAt(note.Start))))
                && !Differs(line.PerLintLyricEndTimer, tune.SecondsAt(words[^1].End));
            if (!fits)
                faults.Add($"the line \"{string.Concat(line.PerLineLyrics)}\" does not fit the melody");
        }
        return faults;
    }

    /// <summary>
    /// Returns the first mismatch, or null if the attack is read as arranged. Time is compared
    /// first, because with a shifted pair the later findings would concern another note.
    /// </summary>
    static string? Misread(Song song, Stroke stroke, MusicXML score, Note_Node[] notes)
    {
        if (Differs(score.OnsetSeconds(notes[0]), song.Tune.SecondsAt(stroke.Start)))
            return $"a note is read at {score.OnsetSeconds(notes[0]):0.000} s";
        if (Differs(notes[0].GetNoteWidth() * score.BeatSeconds, song.Tune.SecondsAt(stroke.Length)))
            return "a note is read with another length";
        if (stroke.Has(Marks.Knock))
            return notes[0].isPercussive ? null : "a knock is read as a note";
        // The order counts too: the score must list the notes of a chord as the stroke lists its
        // stops. Midi can't be null here, since Attacks leaves such notes out.
        if (!notes.Select(note => note.Midi!.Value).SequenceEqual(stroke.Stops.Select(stop => stop.Pitch)))
            return "other pitches are read";
        if (song.Strings is { } strings && notes.Any(note => strings.At(note._string, note.fret).Pitch != note.Midi))
            return "string and fret do not give the pitch";
        // The last note of the attack carries the technique. If it has no hammer_On, the
        // comparison is with null, which equals neither letter and is reported as well.
        if (stroke.Has(Marks.HammerOn | Marks.PullOff)
            && notes[^1].hammer_On?.hammer_On != (stroke.Has(Marks.HammerOn) ? "H" : "P"))
        {
            return "a hammer-on or pull-off goes the wrong way";
        }
        return stroke.Has(Marks.Down | Marks.Up | Marks.Broken) && notes[^1].harmonyId < 0 ? "a chord has no symbol" : null;
    }

    static string? Unplayable(StringInstrument strings, Stroke stroke, Stroke? before)
    {
        // Open strings need no finger and are left out. The order by finger, then fret, is what
        // lets the test for crossing look at neighbours only.
        var held = stroke.Stops.Where(stop => stop.Fret > 0).OrderBy(stop => stop.Finger).ThenBy(stop => stop.Fret).ToArray();
        if (stroke.Stops.DistinctBy(stop => stop.String).Count() < stroke.Stops.Length)
            return "two notes lie on one string";
        if (held.Any(stop => stop.Finger is < 1 or > 4 || stop.Fret > StringInstrument.HighestFret))
            return $"a note lies beyond the fingers or the {strings.Name}'s neck";
        // Max and Min throw on an empty sequence, so a stroke of open strings alone must be let
        // through first.
        if (held.Length > 0 && held.Max(stop => stop.Fret) - held.Min(stop => stop.Fret) > WidestReach)
            return "the hand cannot reach so far";
        // Going up the fingers, the frets may not fall: fingers 1, 2, 3 on frets 2, 4, 3 cross at
        // the last pair. Finger 1 on fret 2 of two strings is allowed, on frets 2 and 3 it is not.
        if (held.Zip(held.Skip(1)).Any(pair => pair.First.Fret > pair.Second.Fret
            || pair.First.Finger == pair.Second.Finger && pair.First.Fret != pair.Second.Fret))
        {
            return "fingers cross, or one holds two frets";
        }
        // Judged from the last stop of the stroke before to the last stop of this one; the first
        // stroke of a song passes a default stop.
        return Fretboard.CanPlay(stroke.Marks, before?.Stops.LastOrDefault() ?? default, stroke.Stops.LastOrDefault())
            ? null
            : $"{stroke.Marks} is not possible there";
    }

    static string? OffTheKeys(Stroke stroke) =>
        stroke.Stops.All(stop => stop.Pitch is >= LowestKey and <= HighestKey)
            ? null
            : "a note lies beyond a keyboard of five octaves";

    static bool Differs(double seconds, double expected) => Math.Abs(seconds - expected) > Tolerance;
}
