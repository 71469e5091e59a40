/*
 * Plays every chord of the trainers, rendered as sound, into a simulated room and counts how often
 * the engine reads all its notes. The theory data pairs instruments with the chords of their
 * lessons. For each pair the test looks up the shape and expects it to count, both strummed and
 * slowly picked. Then it opens one fretted string at a time and expects that not to count.
 */
using Vesk.Hearing;
using Vesk.Server;

namespace Vesk.Songs.Tests;

/// <summary>The engine hears the chords of the chord trainers on the instruments that the app plays them on.</summary>
public sealed class TrainerTests
{
    const int ReadingsToFill = 9;
    const double Strummed = 0.014;
    const double Picked = 0.15;

    static readonly Workspace Checkout = Workspace.Locate();
    static readonly Synth Synth = new();

    /// <summary>
    /// Several trainers may ask for the same chord; grouping by the pair leaves one test case for
    /// it.
    /// </summary>
    public static TheoryData<string, string> Chords =>
    [
        .. from strings in StringInstrument.All
           from trainer in Checkout.ReadWorlds().Find(strings.Name)!.Lessons.OfType<GameLesson>()
           from chord in trainer.Chords
           group chord by (strings.Name, chord) into one
           select one.Key,
    ];

    [Theory]
    [MemberData(nameof(Chords))]
    public void A_chord_counts_when_it_is_held_but_not_with_a_finger_lifted(string instrument, string chord)
    {
        var strings = StringInstrument.All.Single(each => each.Name == instrument);
        var known = new ChordTables(new SongSources(Checkout).Chords(strings)).TrainerChords;
        var shape = known.First(one => one.Name == chord).Shape;
        int[] asked = [.. shape.Stops.Select(stop => stop.Pitch)];

        Assert.True(Counts(asked, Strummed), "strummed");
        Assert.True(Counts(asked, Picked), "picked");
        foreach (var (index, stop) in shape.Stops.Index().Where(one => one.Item.Fret > 0))
        {
            var open = strings.Open[stop.String - 1];
            int[] played = [.. asked[..index], open, .. asked[(index + 1)..]];
            // An open string is excused only if the right pitch sounds on another string too and
            // the wrong one lies at most a semitone from an asked pitch.
            Assert.True(IsHidden(stop.Pitch, open) || !Counts(played, Strummed), $"string {stop.String} is open");
        }

        // Nothing is missing, and what is too much is a note of the chord, or lies right beside one.
        bool IsHidden(int right, int wrong) =>
            asked.Count(pitch => pitch == right) > 1 && asked.Any(pitch => Math.Abs(pitch - wrong) < 2);

        bool Counts(int[] played, double spacing)
        {
            // At this tempo a quarter lasts one second, so the spacing is in seconds: six picked
            // strings begin from 0.2 to 0.95.
            const double Tempo = 60;

            var hits = played.Select((pitch, index) =>
                new Hit((int)(Ticks.Quarter * (0.2 + index * spacing)), 2 * Ticks.Quarter, pitch, 80));
            var score = new SoundScore([Part.Of(InstrumentSounds.VoiceOf(strings), hits)], Tempo, Loudness: -20, Seconds: 2.5);
            var room = new SteppedRoom();
            var filled = 0;
            // A reading with fewer notes than asked adds nothing.
            room.Engine.ChordRead += reading => filled += reading.Count == asked.Length ? 1 : 0;
            room.Engine.ListenForChord(asked);
            room.Play(new SoundRenderer(Synth).Render(score));
            room.Advance(2.5);
            room.Engine.Dispatch();
            return filled >= ReadingsToFill;
        }
    }
}
