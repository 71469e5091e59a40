using System.IO.Compression;
using System.Text;
using Vesk.App.Notation;
using Vesk.App.Practice;
using Vesk.Hearing;

namespace Vesk.App.Tests;

public class ScoreReaderTests
{
    const string Rest = "<note><rest/><duration>12</duration><type>quarter</type></note>";
    const string InChord = "<chord/>";

    static string Text(string measures, string metre = "<beats>4</beats><beat-type>4</beat-type>") =>
        "<score-partwise><work><work-title>茉莉花</work-title></work><part><measure><attributes><divisions>12</divisions>"
        + $"<time>{metre}</time></attributes>{measures.Replace("|", "</measure><measure>")}</measure></part></score-partwise>";

    static MusicXML Read(string measures, bool isUkulele = false) => new(Text(measures), isUkulele);

    static string Note(int onString = 2, int fret = 0, string value = "quarter", int duration = 12,
        string inside = "", string marks = "", string technical = "") =>
        $"<note>{inside}<pitch><step>C</step><octave>{8 - onString}</octave></pitch>"
        + $"<duration>{duration}</duration><type>{value}</type>"
        + $"<notations>{marks}<technical>{technical}"
        + $"<string>{onString}</string><fret>{fret}</fret></technical></notations></note>";

    static string Harmony(string kind = "major", string inside = "") =>
        $"<harmony><root><root-step>C</root-step></root><kind>{kind}</kind>{inside}</harmony>";

    static string Mark(string text) => $"<direction><direction-type><rehearsal>{text}</rehearsal></direction-type></direction>";

    [Fact]
    public void Opening_rests_and_the_first_note_of_each_onset_are_entries()
    {
        var strum = "<brush type='up'/>";
        var score = Read(Rest + Harmony() + Note(3, marks: strum) + Note(2, inside: InChord, marks: strum)
            + Note(1, inside: InChord, marks: strum) + Rest + Note(value: "eighth", duration: 6));

        var chord = score.notes[1];
        Assert.Equal([(true, -1, 0f), (false, 0, 1f), (false, 1, 3f)],
            score.notes.Select(note => (note.isResets, note.idInTotalCount, note.xOffset)));
        Assert.Equal(2, chord.samePosXNoteList.Count);
        Assert.Equal(0, chord.harmonyId);
        Assert.Equal(Direction.up, chord.direction);
        Assert.Equal(0.5f, chord.durationTime);
        Assert.Equal(6, score.GetAllNoteCount());
        Assert.Equal(2, score.noteTotalCount);
        Assert.Equal(DurationType.Duration_eighth, score.minNoteType);
    }

    [Fact]
    public void Beats_are_those_of_the_metre()
    {
        var text = Text(Note(duration: 18, inside: "<dot/>") + Note(), "<beats>6</beats><beat-type>8</beat-type>");
        Assert.Equal([(0f, 3f), (3f, 2f)], new MusicXML(text, false).notes.Select(note => (note.xOffset, note.width)));
    }

    [Fact]
    public void Tuplets_advance_by_their_durations_also_when_dotted_or_ending_on_a_chord()
    {
        var score = Read(Note(value: "eighth", duration: 6, inside: "<dot/>", marks: "<tuplet type='start'/>")
            + Note(value: "16th", duration: 2)
            + Note(value: "eighth", duration: 4, marks: "<tuplet type='stop'/>")
                + Note(1, value: "eighth", duration: 4, inside: InChord)
            + Note(value: "eighth", duration: 4, inside: "<time-modification/>") + Note());
        Assert.Equal([0, 6, 8, 12, 16], score.notes.Select(note => (int)Math.Round(note.xOffset * 12)));
    }

    [Fact]
    public void A_chain_of_ties_is_one_entry()
    {
        const string Start = "<tied type='start'/>", Stop = "<tied type='stop'/>";
        var score = Read(Note(marks: Start) + "|" + Note(marks: Start + Stop) + Note(marks: Stop));
        Assert.Equal(3, Assert.Single(score.notes).GetNoteWidth());
    }

    [Theory]
    [InlineData(5, "", 2, "H")]
    [InlineData(7, "", 2, "P")]
    [InlineData(9, "|", 2, "P")]
    [InlineData(5, "||", 2, null)]
    [InlineData(5, "", 3, null)]
    public void A_slur_comes_from_the_last_note_on_its_string(int fromFret, string barLines, int fromString, string? expected)
    {
        var note = Read(Note(fromString, fromFret) + Note(1) + barLines
            + Note(2, 7, marks: "<slide type='stop'/>", technical: "<hammer-on type='stop'/>")).notes[^1];
        Assert.Equal(expected, note.hammer_On!.hammer_On);
        Assert.Equal(expected == "H", note.slide!.isUpSlide);
        Assert.Equal(expected == "P", note.slide.isDownSlide);
    }

    [Fact]
    public void Techniques_and_rehearsal_marks_reach_their_notes()
    {
        var notes = Read(Mark("P") + Harmony() + Mark("BC") + Mark("MA") + Note(marks: "<arpeggiate direction='up'/>")
            + Note(fret: 2, marks: "<slide type='stop'/><slide type='start'/>")
            + Note(technical: "<bend><bend-alter>2</bend-alter></bend>") + Note(inside: "<percussive>down</percussive>")).notes;
        Assert.True(notes[0].isBrokenChord);
        Assert.Equal(0, notes[0].harmonyId);
        Assert.Equal(Direction.down, notes[0].direction);
        Assert.Equal("P", notes[0].modeName);
        Assert.True(notes[1].mayBeMore);
        Assert.Equal("continue", notes[1].slide!.type);
        Assert.True(notes[1].slide!.isUpSlide);
        Assert.Equal(BendType.full, notes[2].bendType);
        Assert.Equal(PercussiveType.thumb, notes[3].percussiveType);
    }

    [Theory]
    [InlineData("palm", false, "right")]
    [InlineData("straight", false, "left")]
    [InlineData("palm", true, "plain")]
    [InlineData("straight", true, "plain")]
    public void The_ukulele_has_one_kind_of_mute(string mute, bool isUkulele, string kind)
    {
        var note = Read(Note(inside: $"<play><mute>{mute}</mute></play>"), isUkulele).notes[0];
        Assert.Equal(kind == "left", note.isLeftMute);
        Assert.Equal(kind == "right", note.isRightMute);
        Assert.Equal(kind == "plain", note.isMute);
        Assert.Equal(mute == "straight" ? Technique.Muted : Technique.Plain, Roll.GetSpecialTechs(note));
    }

    [Theory]
    [InlineData("major-seventh", "", "Cmaj7")]
    [InlineData("dominant-ninth", "", "C79")]
    [InlineData("half-diminished", "", "Cm7-5")]
    [InlineData("dominant", "<degree><degree-value>9</degree-value><degree-alter>-1</degree-alter></degree>", "C7(-9)")]
    [InlineData("major", "<bass><bass-step>F</bass-step><bass-alter>1</bass-alter></bass>", "C/#F")]
    [InlineData("major", "<bass><bass-step>G</bass-step></bass>", "C")]
    public void Chord_names_are_built_from_kind_degrees_and_bass(string kind, string inside, string name) =>
        Assert.Equal(name, Read(Harmony(kind, inside)).harmonyList[0].BuiltName);

    [Fact]
    public void Voices_are_merged_in_time_and_grace_notes_left_out()
    {
        var score = Read("<note><grace/><pitch><step>D</step><octave>4</octave></pitch></note>" + Note(1) + Note(1) + Note(1)
            + "<backup><duration>36</duration></backup>" + Note(5) + "<forward><duration>6</duration></forward>" + Note(4));
        Assert.Equal([(0f, 1), (1f, 1), (1.5f, 4), (2f, 1)], score.notes.Select(note => (note.xOffset, note._string)));
        Assert.Equal(5, Assert.Single(score.notes[0].samePosXNoteList)._string);
    }

    [Fact]
    public void Of_notation_above_tablature_only_the_tablature_is_read()
    {
        var score = Read("<note><pitch><step>C</step><octave>4</octave></pitch><duration>12</duration><staff>1</staff></note>"
            + "<backup><duration>12</duration></backup>" + Note(inside: "<staff>2</staff>"));
        Assert.Equal(2, Assert.Single(score.allNotes)._string);
    }

    [Fact]
    public void A_short_measure_is_as_long_as_its_notes_and_a_metronome_mark_may_count_any_value()
    {
        var score = Read("<direction><metronome><beat-unit>half</beat-unit><per-minute>c. 30</per-minute></metronome></direction>"
            + Note() + "|" + Note() + Note() + Note() + "|" + Note() + "||" + Note());
        Assert.Equal([0.0, 1, 2, 3, 4, 9], score.notes.Select(note => score.OnsetSeconds(note)));
    }

    [Fact]
    public void Another_part_sets_the_tempo_and_fills_the_measure_unless_it_is_damaged()
    {
        const string Half = "<note><rest/><duration>2</duration></note>";
        var others = $"<part><measure><sound tempo='60'/>{Half}<sound tempo='120'/>{Half}</measure></part>"
            + "<part><measure><note/></measure></part><part>";
        var score = new MusicXML(Text(Note(value: "half", duration: 36) + "|" + Note()).Replace("<part>", others), false);
        Assert.Equal(60, score.per_minute);
        Assert.Equal([(0, 2.5), (3, 0.5)], score.notes.Select(note => (score.OnsetSeconds(note), score.SoundingSeconds(note))));
    }

    [Fact]
    public void Note_values_hold_where_they_fill_the_measure_and_the_durations_do_not()
    {
        var score = Read(Note(value: "half", duration: 22) + Note(value: "half", duration: 22)
            + "|" + Note(duration: 6) + Note());
        Assert.Equal([0, 2, 4, 4.5], score.notes.Select(score.OnsetQuarters));
    }

    [Theory]
    [InlineData("<transpose><chromatic>-2</chromatic><octave-change>-1</octave-change></transpose>", 70)]
    [InlineData("<transpose number='2'><chromatic>-2</chromatic></transpose>", 84)]
    public void A_pitch_is_the_one_that_sounds(string transpose, int midi) =>
        Assert.Equal(midi, Read($"<attributes>{transpose}</attributes>" + Note()).notes[0].Midi);

    [Fact]
    public void A_tie_that_never_ends_takes_no_other_note()
    {
        const string Start = "<tied type='start'/>", Stop = "<tied type='stop'/>";
        var notes = Read(Note(marks: Start) + Note(3, marks: Stop) + Note(marks: Start) + Note(marks: Stop)).allNotes;
        Assert.Equal([null, null, notes[3], null], notes.Select(note => note.tieNote));
    }

    [Theory]
    [InlineData("<?GP7 <root><vibrato/></root>?>", true)]
    [InlineData("<?GP <root><vibrato/></root> ?>", true)]
    [InlineData("<?GP <root><vibrato></root>?>", false)]
    [InlineData("<?other <root><vibrato/></root>?>", false)]
    [InlineData("<link xlink:href='a'/><lyric><text>&nbsp;</text></lyric><vibrato/>", true)]
    public void Hidden_marks_count_and_what_only_a_schema_explains_is_passed_over(string inside, bool isVibrato) =>
        Assert.Equal([isVibrato, false], Read(Note(inside: inside) + Note()).notes.Select(note => note.isVibrato));

    [Theory]
    [InlineData("&b;", "&b;")]
    [InlineData("You & me &amp; &#33590;", "You & me & 茶")]
    [InlineData("A title that is longer than any word of the format", "A title that is longer than any word of the format")]
    public void A_text_is_read_whole_and_no_declared_entity_is_expanded(string written, string title)
    {
        const string Bomb = "<!DOCTYPE s [<!ENTITY a 'ha'><!ENTITY b '&a;&a;&b;'>]>";
        Assert.Equal(title, new MusicXML(Bomb + Text(Note()).Replace("茉莉花", written), false).songName);
    }

    [Fact]
    public void An_archive_names_its_score_by_a_path_of_any_length()
    {
        const string Name = "scores/a score with a name of many words.musicxml";
        var list = $"<container><rootfile full-path='{Name}' media-type='xml'/></container>";
        var packed = new MemoryStream();
        using (var archive = new ZipArchive(packed, ZipArchiveMode.Create))
        {
            foreach (var (name, text) in new[] { ("other.xml", "<a/>"), ("META-INF/container.xml", list), (Name, Text(Note())) })
            {
                using var entry = new StreamWriter(archive.CreateEntry(name).Open());
                entry.Write(text);
            }
        }
        Assert.Equal(Text(Note()), MusicXML.Decode(packed.ToArray()));
    }

    [Fact]
    public void An_archive_that_unpacks_to_a_huge_file_is_refused() =>
        Assert.Contains("too large",
            Assert.Throws<ScoreFormatException>(() => MusicXML.Decode(Zip(new byte[101 << 20]))).Message);

    [Fact]
    public void Warming_up_reads_a_note_with_its_place() =>
        Assert.Equal((1, 0, 64), MusicXML.WarmUp().notes.Select(note => (note._string, note.fret, note.Midi)).Single());

    [Theory]
    [InlineData("utf-8", false)]
    [InlineData("utf-16", false)]
    [InlineData("gb2312", false)]
    [InlineData("big5", true)]
    public void Files_come_in_any_encoding_and_may_be_compressed(string name, bool compressed)
    {
        var encoding = CodePagesEncodingProvider.Instance.GetEncoding(name) ?? Encoding.GetEncoding(name);
        var head = $"<?xml version='1.0' encoding='{name}'?><!DOCTYPE score-partwise SYSTEM 'http://nowhere.invalid/a.dtd'>";
        byte[] file = [.. encoding.Preamble, .. encoding.GetBytes(head + Text(Note()))];
        Assert.Equal("茉莉花", new MusicXML(MusicXML.Decode(compressed ? Zip(file) : file), false).songName);
    }

    [Theory]
    [InlineData("", "not well-formed")]
    [InlineData("<html/>", "no <part>")]
    [InlineData("<s><part><measure><note/></measure></part></s>", "no <duration>")]
    [InlineData("<s><part><measure><note>\n<duration>NaN</duration></note></measure></part></s>", "line 2: <duration>")]
    [InlineData("<s><part><measure><attributes><divisions>0</divisions></attributes></measure></part></s>", "above 0")]
    public void What_is_no_score_fails_with_a_reason(string text, string reason) =>
        Assert.Contains(reason, Assert.Throws<ScoreFormatException>(() => new MusicXML(text, false)).Message);

    [Fact]
    public void Endless_nesting_does_not_overflow_the_stack()
    {
        var nested = string.Concat(Enumerable.Repeat("<note>", 200_000).Concat(Enumerable.Repeat("</note>", 200_000)));
        Assert.Single(Read(Note(inside: nested)).notes);
    }

    static byte[] Zip(byte[] file)
    {
        var packed = new MemoryStream();
        using (var archive = new ZipArchive(packed, ZipArchiveMode.Create))
        using (var entry = archive.CreateEntry("score.xml").Open())
            entry.Write(file);
        return packed.ToArray();
    }
}
