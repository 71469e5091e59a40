using Vesk.App.Practice;
using Vesk.Pack;

namespace Vesk.Journeys;

/// <summary>The rules by which exercises are scored, run as the scripts that ship.</summary>
public sealed class ExerciseRuleTests : IDisposable
{
    // Two tries of "q e e h" at one beat a second, from second 4 on, and perhaps more rows with one try each.
    const string Prelude = """
        Judge, stars = require "ExerciseJudge", ScoreRules.ScoreToStarLevel
        local notes = { { 0, 1 }, { 1, 0.5 }, { 1.5, 0.5 }, { 2, 2 } }
        local function try(at, row) return { ["do"] = "try", row = row or 0, at = at, beats = 4, notes = notes } end
        function tapped(times, bpm, pauses, moreRows)
          local cues = { try(4), try(8) }
          for row = 1, moreRows or 0 do table.insert(cues, try(8 + 4 * row, row)) end
          local tally = require("ExerciseTally").new({ bpm = bpm or 60, beats = 4, beatType = 4, cues = cues })
          for _, time in ipairs(times) do tally:Tap(time) end
          for _, time in ipairs(pauses or {}) do tally:Void(time) end
          return ScoreRules.Hundredths(tally:Score())
        end
        function sung(grades, tries)
          local cues = {}
          for index = 1, tries do cues[index] = try(4 * index) end
          local tally = require("ExerciseTally").new({ bpm = 60, beats = 4, beatType = 4, cues = cues }, 0.3)
          for index, hit in ipairs(tally.hits) do hit.grade = grades[index] end
          return ScoreRules.Hundredths(tally:Score())
        end
        -- Eight bars at 100 beats a minute: the beats asked for, those tapped, and how late they are, with a spread of 30 ms.
        function told(asked, beats, late)
          local notes, taps, review = {}, {}, TapReview()
          for bar = 0, 7 do
            for _, beat in ipairs(asked) do table.insert(notes, { 4 * bar + beat, 1 }) end
            for _, beat in ipairs(beats) do table.insert(taps, 3 + 0.6 * (4 * bar + beat) + late + 0.042 * math.sin(7 * #taps)) end
          end
          local cues = { { ["do"] = "try", row = 0, at = 3, beats = 32, notes = notes } }
          local tally = require("ExerciseTally").new({ bpm = 100, beats = 4, beatType = 4, cues = cues })
          for _, time in ipairs(taps) do
            tally:Overdue(time)
            tally:Tap(time)
            review:Tap(time)
          end
          tally:Overdue(math.huge)
          tally:ShowHits(review)
          return review.Reason .. (tally:HasTooManyTaps() and ", too many" or "")
        end
        """;

    readonly Stage stage = new();

    static string Folder => Path.Combine(PackOptions.OfCheckout().Content, "scripts", "exercises");

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData("Judge.grade(-100) .. Judge.grade(100) .. Judge.grade(101) .. Judge.grade(-150)", "PerfectPerfectGoodGood")]
    [InlineData("Judge.grade(151) .. Judge.grade(-151)", "MissMiss")]
    [InlineData("stars(0.599) .. stars(0.6) .. stars(0.75)", "012")]
    [InlineData("stars(0.849) .. stars(0.85)", "23")]
    [InlineData("Judge.rightToPass(10) .. ' ' .. Judge.rightToPass(5)", "8 4")]
    [InlineData("Judge.change(2, 4, 0) .. ' ' .. Judge.change(3, 4, 0) .. ' ' .. Judge.change(0, 4, 1)", "1 0.7 0.5")]
    [InlineData("Judge.change(4, 4, 0) + Judge.change(nil, 4, 1)", "0")]
    [InlineData("tapped { 3.93, 5, 5.5, 6.14 }", "92")]
    [InlineData("tapped { 4, 5, 6 }", "50")]
    [InlineData("tapped { 4, 5, 5.5, 6, 7 }", "50")]
    [InlineData("tapped { 4, 4.5, 5, 5.5, 6, 6.5, 7, 7.5 }", "0")]
    [InlineData("tapped { 4.2, 5, 5.5, 6.2 }", "50")] // What comes late is missed, but not one too many.
    [InlineData("tapped { 4.2, 4.22, 4.24, 5, 5.5, 6 }", "25")]
    [InlineData("tapped { 1, 2, 3, 4, 7.95, 9, 9.5, 10 }", "100")]
    [InlineData("tapped({ 4, 5, 5.5, 6, 8 }, 60, { 4.2 })", "25")]
    [InlineData("tapped({ 4, 5, 5.5, 6 }, 60, { 12.5, 14, 16.5, 20.5 }, 3)", "50")]
    [InlineData("tapped({ 4, 4.25, 4.5, 4.5 }, 240)", "50")]
    [InlineData("sung({ 'Perfect', 'Perfect', 'Miss', 'Good' }, 1)", "67")]
    [InlineData("sung({ 'Perfect', 'Perfect', 'Miss', 'Good' }, 2)", "50")]
    public void Scripts_grade_and_score(string expression, string expected) => AssertResult(expression, expected);

    [Theory]
    [InlineData("{ 0, 1, 2, 3 }", "{ 0, 1, 2, 3 }", 0.13, "TooLate")]
    [InlineData("{ 0, 1, 2, 3 }", "{ 0, 1, 2, 3 }", 0.16, "TooLate")]
    [InlineData("{ 0, 1, 2, 3 }", "{ 0, 1, 2, 3 }", 0.25, "TooLate")]
    [InlineData("{ 0, 1, 2, 3 }", "{ 0, 1, 2, 3 }", -0.13, "TooEarly")]
    [InlineData("{ 0, 1, 2, 3 }", "{ 0, 1, 2, 3 }", -0.16, "TooEarly")]
    [InlineData("{ 0, 1, 2, 3 }", "{ 0, 1, 2, 3 }", -0.25, "TooEarly")]
    [InlineData("{ 0, 1, 1.5, 2 }", "{ 0, 1, 1.5, 2 }", 0.25, "TooLate")]
    [InlineData("{ 0, 1, 1.5, 2 }", "{ 0, 1, 1.5, 2 }", -0.16, "TooEarly")]
    [InlineData("{ 1, 3 }", "{ 0, 2 }", 0, "Various")]
    [InlineData("{ 0 }", "{ 1 }", -0.05, "Various")]
    [InlineData("{ 0, 1, 1.5, 2.5, 3.5 }", "{ 0, 1, 2, 3 }", 0.06, "Various")]
    [InlineData("{ 0, 1, 2, 3 }", "{ 0, 0.36, 0.72, 1.1, 1.45, 1.8, 2.2, 2.5, 2.9, 3.25, 3.6 }", 0, "Various, too many")]
    [InlineData("{ 0, 2 }", "{ 0, 1, 2, 3 }", -0.1, "Various, too many")]
    [InlineData("{ 0, 1, 2 }", "{ 0, 1, 2, 3 }", -0.1, "Various, too many")]
    public void Late_or_early_is_told_only_of_the_rhythm_that_was_asked_for(string asked, string beats, double late, string reason) =>
        AssertResult(FormattableString.Invariant($"told({asked}, {beats}, {late})"), reason);

    [Theory]
    [InlineData(-125, true, Sing.SingType.Perfect)]
    [InlineData(125, true, Sing.SingType.Good)]
    [InlineData(-125.5, true, Sing.SingType.Good)]
    [InlineData(199.9, true, Sing.SingType.Good)]
    [InlineData(200, true, Sing.SingType.Miss)]
    [InlineData(-200, true, Sing.SingType.Miss)]
    [InlineData(0, false, Sing.SingType.Miss)]
    public void A_sung_note_is_graded_by_its_onset(float onsetMs, bool isMatched, Sing.SingType grade) =>
        Assert.Equal(grade, Sing.Grade(onsetMs, isMatched));

    static void AssertResult(string expression, string expected)
    {
        using var env = new LuaEnv(name => File.ReadAllText(Path.Combine(Folder, $"{name}.lua")));
        env.DoString($"{Prelude}\nresult = tostring({expression})");
        Assert.Equal(expected, env.Global["result"].ToString());
    }
}
