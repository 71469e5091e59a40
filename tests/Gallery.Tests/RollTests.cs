using Vesk.App.Framework;
using Vesk.App.Practice;
using Vesk.App.Notation;
using Vesk.Hearing;

namespace Vesk.Gallery.Tests;

/// <summary>The roll on the score with every technique, in which a measure lasts a little over three seconds.</summary>
public sealed class RollTests : IDisposable
{
    const float Bar = 4 * 60f / 72;

    readonly DirectoryInfo data = Directory.CreateTempSubdirectory("vesk-");
    readonly List<string> failures = [];
    readonly Stage stage;
    readonly RollShow show;
    readonly TablatureViewController view;

    public RollTests()
    {
        _ = SceneTests.Mistakes.Value;
        stage = SceneTests.Exhibits.OpenStage(data.FullName);
        stage.Failed += (path, failure) => failures.Add($"{path}: {failure}");
        show = SceneTests.Exhibits.Show("Roll", stage.Root).Require<RollShow>();
        view = show.View;
        stage.Run(0.1);
    }

    public void Dispose()
    {
        stage.Dispose();
        data.Delete(recursive: true);
        Assert.Empty(failures);
    }

    [Fact]
    public void Each_played_position_is_asked_for_once_and_hit()
    {
        stage.Run(7.5 * Bar);
        Assert.Equal(view.musicData.noteTotalCount, view.RequestCount);
        Assert.Equal(view.musicData.noteTotalCount, view.Scores.CountOf(HitType.Perfect));
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void Silence_fails_a_performance_at_the_seventh_miss_but_never_practice(bool practising, int failed)
    {
        show.Missing = true;
        show.Practising = practising;
        RunUntil(() => view.Scores.Count == 6);
        Assert.Equal(0, show.Failures);
        RunUntil(() => view.Scores.Count == 7);
        Assert.Equal(failed, show.Failures);
    }

    [Fact]
    public void After_any_jump_the_blocks_fill_the_view_and_stay_inside_the_loop()
    {
        foreach (var time in new[] { 6 * Bar, Bar, 1.2f * Bar, 1.05f * Bar, 4.5f * Bar, 0 })
        {
            show.Seek(time);
            var shown = view.rollList.Select(roll => roll.note.noteId).ToList();
            var (left, right) = (view.TimeAt(view.leftScreenToRollPosX), view.TimeAt(view.leftScreenToRollPosX + 1920));
            var due = view.musicData.notes.Where(note =>
            {
                var at = view.musicData.OnsetSeconds(note);
                return at >= left && at <= right;
            });
            Assert.Equal(Enumerable.Range(shown[0], shown.Count), shown);
            Assert.Subset(shown.ToHashSet(), due.Select(note => note.noteId).ToHashSet());
            Assert.InRange(shown.Count - due.Count(), 0, 3);
        }

        view.SetStartPosX(2 * Bar);
        view.SetEndPosX(2.45f * Bar);
        show.Seek(1.9f * Bar);
        Assert.Equal([0, 2, 0, 3], view.rollList.Select(roll => roll.note.fret));
    }

    [Theory]
    [InlineData(0.09f, false)]
    [InlineData(0.11f, true)]
    public void A_small_drift_is_made_up_smoothly_and_a_large_one_at_once(float drift, bool jumps)
    {
        stage.Shared<SteppedRoom>().Advance(drift);
        stage.Step(1 / 60.0);
        Assert.Equal(jumps, Math.Abs(view.playedTime - show.GetReferenceTime()) < 0.05);
        stage.Run(0.3);
        Assert.Equal(show.GetReferenceTime(), view.playedTime, 0.005);
    }

    [Fact]
    public void A_vetoed_miss_is_not_recorded_and_the_block_asks_again_where_the_song_is_held()
    {
        Roll? missed = null;
        var room = stage.Shared<SteppedRoom>();
        MessageManager.RegisterMessage(typeof(RollHitMessage), message =>
        {
            if (((RollHitMessage)message).hitRoll is not { isHit: false } roll)
                return;
            (missed = roll).NotShowResultOnGuide();
            roll.EndDetectNotes();
            show.Seek(roll.playedTimeOnHit);
            room.Engine.Hold();
        });
        show.Missing = true;
        RunUntil(() => missed != null);
        stage.Run(2);
        Assert.False(view.IsSend());

        room.Player.Play(Timbre.Guitar, [Roll.PitchOf(missed!.note)], 1);
        stage.Run(0.5);
        Assert.Equal(new NoteScore(missed.note.noteId, true, 1, HitType.Perfect), view.GetNoteScore(missed.note.noteId));
    }

    [Fact]
    public void Strums_share_a_block_and_other_stacked_notes_keep_their_own()
    {
        var stack = BlockAt(1.75f);
        var lanes = stack.moreRollList.Prepend(stack).Select(roll => (roll.Node.Y, roll.Node.Height));
        Assert.Equal([(-132, 38), (135, 38), (224, 38)], lanes);
        Assert.NotEmpty(stack.Node["_point"].Children);

        var chord = BlockAt(4);
        Assert.Equal(1.5f, chord.Node.Y);
        Assert.Equal(305f, chord.Node.Height);
        Assert.Empty(chord.moreRollList);
        Assert.Equal("C", chord.Node.Require<CachedText>("_chordName").Value);
        Assert.Equal("<12>", BlockAt(2.75f).Node.Require<CachedText>("_fret").Value);
        Assert.Equal([false, true, true], new[] { 2, 2.125f, 2.25f }.Select(bars => BlockAt(bars).Node["_soundMark"].Active));
    }

    [Fact]
    public void Boxes_cover_their_runs_of_notes_once()
    {
        show.Seek(5.6f * Bar);
        show.Seek(5.3f * Bar);
        var beats = view.brokenChordList.Select(box => box.Node).OrderBy(box => box.X)
            .Select(box => (Math.Round(view.TimeAt(box.X) / Bar * 4, 2), Math.Round(box.Width / view.beatWidth, 2)));
        Assert.Equal([(20, 2), (22, 1.5), (24, 4)], beats);
    }

    [Fact]
    public void In_practice_each_coming_chord_has_its_diagram_until_its_last_stroke_arrives()
    {
        show.Practising = true;
        show.Seek(3 * Bar);
        var slots = new List<string>();
        while (show.GetReferenceTime() < 5.2 * Bar)
        {
            stage.Step(1 / 60.0);
            var now = $"{show.Diagrams!.Current?.chordName} {show.Diagrams.Next?.chordName}";
            if (now != slots.LastOrDefault())
                slots.Add(now);
        }
        Assert.Equal(["C Bm7", "Bm7 F", "F Am"], slots.Where(both => !both.EndsWith(' ')));
        Assert.DoesNotContain(show.Diagrams!.Node.Children, chart => chart.Active);
    }

    [Fact]
    public void Chord_symbols_without_a_shape_get_a_card_for_each_name()
    {
        var diagrams = show.Diagrams!;
        foreach (var (id, root) in new[] { "C", "C", "G" }.Index())
            diagrams.ShowChord(new Harmony_Node { id = id, root_step = root }, noteId: id);
        Assert.Equal("C", diagrams.Current?.chordName);
        Assert.Equal(1, diagrams.Current?.noteId);
        Assert.Equal("G", diagrams.Next?.chordName);
    }

    [Theory]
    [InlineData(Instrument.Guitar, 12, 1, 76)]
    [InlineData(Instrument.Guitar, 7, 6, 59)]
    [InlineData(Instrument.Guitar, 2, 3, 69)]
    [InlineData(Instrument.Ukulele, 12, 4, 79)]
    public void A_harmonic_is_listened_for_above_the_open_string_of_the_instrument(
        Instrument instrument, int fret, int onString, int midi)
    {
        GlobalData.CurrentInstrument = instrument;
        Assert.Equal(midi, Roll.PitchOf(new Note_Node { isHarmonic = true, fret = fret, _string = onString }));
    }

    Roll BlockAt(float bars)
    {
        show.Seek(bars * Bar - 1);
        return view.rollList.Single(roll => Math.Abs(view.TimeAt(roll.Node.X) - bars * Bar) < 0.01);
    }

    void RunUntil(Func<bool> condition)
    {
        while (!condition())
        {
            Assert.True(stage.Clock.Time < 20);
            stage.Step(1 / 60.0);
        }
    }
}
