using Vesk.App.Device;
using Vesk.App.Tuner;

namespace Vesk.App.Tests.Device;

public sealed class PitchTests
{
    [Theory]
    [InlineData("A4", 69, "A4")]
    [InlineData("D#4", 63, "Eb4")]
    [InlineData("Cb4", 59, "B3")]
    [InlineData("B#3", 60, "C4")]
    [InlineData("E#4", 65, "F4")]
    [InlineData("C-1", 0, "C-1")]
    [InlineData("G9", 127, "G9")]
    public void A_name_has_a_number_and_the_number_one_name(string name, int midi, string kept)
    {
        Assert.Equal(midi, NotePitchChart.Instance.GetMidiFromName(name));
        Assert.Equal(kept, NotePitchChart.Instance.GetNameFromMidi(midi));
    }

    [Fact]
    public void The_chart_ends_where_the_numbers_end()
    {
        Assert.Equal(82.40689f, NotePitchChart.Instance.GetFrequencyFromName("E2"), 1e-3f);
        Assert.Throws<KeyNotFoundException>(() => NotePitchChart.Instance.GetMidiFromName("G#9"));
        Assert.Null(NotePitchChart.Instance.GetNameFromMidi(128));
    }

    [Theory]
    [InlineData(6, -1)]
    [InlineData(2, 15)]
    public void A_steady_pitch_matches_only_after_an_attack(float firstSalience, int matchingReading)
    {
        var judge = new MidiPitchHelper(45);
        var answers = Enumerable.Range(0, 40).Select(i => judge.JudgeMatchStatus(45, i == 0 ? firstSalience : 8)).ToList();
        Assert.Equal(matchingReading, answers.IndexOf(true));
    }

    [Theory]
    [InlineData("1101", new[] { 1, 2, 0, 1 })]
    [InlineData("1111100", new[] { 1, 2, 0, 2, 4, 2, 0 })]
    [InlineData("111001", new[] { 1, 2, 0, 0, 0, 1 })]
    public void A_strings_count_grows_while_it_is_held(string readings, int[] counts)
    {
        var counter = new ChordCaculator();
        Assert.Equal(counts, readings.Select(heard => counter.ProcessChord([heard - '0', 0, 0, 0, 0, 0], 1)[0]).ToArray());
    }
}
