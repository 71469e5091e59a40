/*
 * Works through one musicality lesson in the driven app, taking the answers from the lesson's own
 * data in `play`. Solve starts the lesson, picks a solving method by the panel's tag and Mode,
 * then lets the app run until the lesson or the allotted time is over. App time passes only while
 * the driver runs frames, so the methods wait through Await, which gives up once IsOver holds.
 * Moments in the music are measured on the room's heard position, the time limit on the stage
 * clock.
 */
using System.Numerics;
using Vesk.App.Device;
using Vesk.App.Api;
using Vesk.Hearing;

namespace Vesk.Drive;

/// <summary>A learner who knows a musicality lesson by heart, and does it with pointer, keys and voice.</summary>
/// <param name="accuracy">The share of questions, bars or notes that are right; the wrong ones are evenly spread.</param>
/// <param name="lateness">By how many seconds the next tap is late.</param>
sealed class ExercisePupil(
    Driver driver, LuaPanel panel, JsonTree play, double accuracy, double seconds, Func<double> lateness)
{
    const double LongestLesson = 600;
    const int Touches = 6;

    /// <summary>Seconds in which the home chord is over that some questions begin with.</summary>
    const double LongestPrelude = 3;

    /// <summary>
    /// Counts from construction. The cap is needed because the solve step passes double.MaxValue
    /// when no time is given, a deadline that would not be reached.
    /// </summary>
    readonly double deadline = driver.Stage.Clock.Time + Math.Min(seconds, LongestLesson);

    string Mode => play["mode"].Text.Split('-')[0];

    /// <summary>
    /// Seconds in a quarter note, by which note times are scaled: 120 bpm give 0.5.
    /// </summary>
    double Quarter => 60 / play["bpm"].AsDouble;

    double Now => driver.Room.HeardPosition;

    /// <summary>
    /// IsDestroyed stands first, so that nothing is looked up in a destroyed panel.
    /// </summary>
    bool IsOver => panel.Node.IsDestroyed || panel.Node["Result"].Active || driver.Stage.Clock.Time >= deadline;

    IEnumerable<JsonTree> Tries => play["cues"].Where(cue => cue["do"].Text == "try");

    public void Solve()
    {
        if (panel.Node["Start"].Active && Await(() => panel.Node.Require<Button>("Go").Interactable))
            driver.Tap("Go");
        Action solve = panel.panelTag switch
        {
            VeskPanel.ReadPanel => ReadPages,
            VeskPanel.SpecialPanel => TouchToy,
            VeskPanel.RhythmPanel => TapRows,
            VeskPanel.SingPanel => Sing,
            VeskPanel.ChordPanel when Mode == "follow" => FollowChords,
            VeskPanel.ChordPanel or VeskPanel.ListenChoosePanel => AnswerQuestions,
            VeskPanel.KeyboardPanel or VeskPanel.GuitarPerformPanel => Echo,
            _ => throw driver.Failure($"{panel.panelTag} can't be solved by this step."),
        };
        solve();
        // The condition can't come true, so this runs on until the lesson or the time is over.
        // Sing depends on it, as it runs no frames itself.
        Await(() => false);
        // A shorter time is a wish to stop midway; only the full 600 s count as a lesson that
        // hangs.
        if (seconds >= LongestLesson && driver.Stage.Clock.Time >= deadline)
            throw driver.Failure("The lesson does not end.");
    }

    /// <summary>
    /// An index is right where the running total, rounded up, gains one. With 0.75 the totals are
    /// 1, 2, 3, 3, so index 3 is wrong; with 0.5 the wrong ones are 1, 3, 5. Decimal keeps a
    /// rounding error from lifting a whole product to the next number.
    /// </summary>
    bool IsRight(int index) => Math.Ceiling((index + 1) * (decimal)accuracy) > Math.Ceiling(index * (decimal)accuracy);

    /// <summary>False when the lesson or the time is over first.</summary>
    bool Await(Func<bool> condition) => driver.RunUntil(() => IsOver || condition(), LongestLesson) && !IsOver;

    void ReadPages()
    {
        driver.Tap("Page1/Sheet/SoundTile");
        if (!Await(() => Says("996201")))
            return;
        driver.Press(Key.Right);
        Finish();
    }

    void TouchToy()
    {
        for (var touch = 1; touch <= Touches && !IsOver; touch++)
        {
            driver.Tap(play["special"].Text switch { "heart" => "Heart", "stairs" => $"Step{touch - 1}", _ => "Third" });
            driver.Run(0.5);
        }
        Finish();
    }

    void Finish()
    {
        if (Await(() => panel.Node["Onward"].Active))
            driver.Tap("Onward");
    }

    bool Says(string textId) =>
        panel.Node["Stage/Hint"] is { Active: true } hint && hint.GetBelow<Text>()!.Value == StrRes.GetText(textId);

    /// <summary>In a row that goes wrong, only its first hit is tapped.</summary>
    void TapRows()
    {
        // A cue at 10 s with a note at 1.5 quarters and 120 bpm gives a tap at 10.75 s, plus a
        // lateness asked for each tap.
        IEnumerable<(double Time, Key Key)> Taps(JsonTree cue, JsonTree notes, Key key) =>
            notes.Take(IsRight(cue["row"].AsInt) ? notes.Count : 1)
                .Select(note => (cue["at"].AsDouble + note[0].AsDouble * Quarter + lateness(), key));
        var rightHand = Mode == "both" ? Key.J : Key.Space;
        var taps = Tries.SelectMany(cue => Taps(cue, cue["notes"], rightHand).Concat(Taps(cue, play["left"], Key.F)));
        var begun = Now;
        // Sorting merges both hands and any taps that lateness has swapped. It reads the whole
        // list first, so lateness is asked for all taps before the first key is pressed. Taps
        // already past at the start are dropped.
        foreach (var (time, key) in taps.Where(tap => tap.Time > begun).OrderBy(tap => tap.Time))
        {
            if (Await(() => Now >= time - 0.03))
                driver.Press(key);
        }
    }

    /// <summary>A wrong note is a third too high.</summary>
    void Sing()
    {
        var notes = Tries.SelectMany(cue => cue["notes"].Select(note => (At: cue["at"].AsDouble, Note: note)));
        // The index runs on across cues, which spreads the mistakes over the whole lesson. Nine
        // tenths of the written length leave a gap before a note that follows at once: two
        // quarters at 60 bpm last 1.8 s.
        driver.Room.PlayAlong(Timbre.Voice, notes.Select((sung, index) => new ScoreNote(
            sung.At + sung.Note[0].AsDouble * Quarter,
            [NotePitchChart.Instance.GetMidiFromName(sung.Note[2].Text) + (IsRight(index) ? 0 : 3)],
            sung.Note[1].AsDouble * Quarter * 0.9)).ToList());
    }

    /// <summary>Keys are clicked and strings plucked; every phrase is right.</summary>
    void Echo()
    {
        foreach (var name in play["rounds"].SelectMany(phrase => phrase["notes"]).Select(note => note[2].Text))
        {
            // Waits until `awaited` in the panel's script holds an integer, so that no note runs
            // ahead of the lesson.
            if (!Await(() => panel.Script!["awaited"].TryRead<int>(out _)))
                return;
            if (panel.panelTag == VeskPanel.KeyboardPanel)
                driver.Tap($"Key{name}");
            else
                driver.Room.Player.Play(Timbre.Guitar, [NotePitchChart.Instance.GetMidiFromName(name)], 0.7);
            driver.Run(0.7);
        }
    }

    void FollowChords()
    {
        foreach (var (index, change) in play["changes"].Index())
        {
            // Two comparisons in one: for a right answer the first choice equal to the chord, for
            // a wrong one the first that differs.
            var name = play["choices"].First(choice => choice.Text == change["chord"].Text == IsRight(index)).Text;
            // A change already past is skipped but has used up its index, so the others stay right
            // or wrong as before.
            if (change["at"].AsDouble > Now && Await(() => Now >= change["at"].AsDouble - 0.05))
                driver.Tap($"Key{name}");
        }
    }

    /// <summary>Each question is known by its sound. A mistake that comes back at the end is answered rightly then.</summary>
    void AnswerQuestions()
    {
        var items = play["items"].ToList();
        var isNew = items.ConvertAll(_ => true);
        var progress = panel.Node.Require<Text>("Progress/Number");
        var answered = "";
        while (Await(() => progress.Value != answered) && Listen() is { } clip)
        {
            var buttons = panel.Node.Find("Keys")?.Children.Count(button => button.Active);
            // Items can share a clip. In name mode the number of visible keys narrows them down;
            // among the rest, those not yet answered come first, in lesson order.
            var known = Enumerable.Range(0, items.Count)
                .Where(index => SoundOf(items[index]) == clip && (Mode != "name" || items[index]["choices"].Count == buttons))
                .OrderByDescending(index => isNew[index]).First();
            driver.Run(1);
            // Read before answering, since the loop takes a number that differs from this one as
            // the sign of the next question.
            answered = progress.Value;
            Answer(items[known], IsRight(known) || !isNew[known]);
            isNew[known] = false;
        }
    }

    /// <summary>
    /// The clip by which Listen and AnswerQuestions recognise an item; in name mode, the sound of
    /// the choice that is the answer.
    /// </summary>
    string SoundOf(JsonTree item) => (Mode switch
    {
        "sides" => item["sound"],
        "pick" => item["sounds"][0],
        "name" => item["choices"].First(choice => choice["name"].Text == item["answer"].Text)["sound"],
        _ => item["whole"],
    })["clip"].Text;

    /// <summary>Waits until the question is heard, and has it repeated if need be; null when the lesson or the time is over.</summary>
    string? Listen()
    {
        var questions = play["items"].Select(SoundOf).ToHashSet();
        string? heard = null;
        bool Hears() => (heard = Driver.HeardIn(panel)) is not null && questions.Contains(heard);
        // Clips that belong to no question, such as the home chord, don't count. After 3 s without
        // a question it is asked for again, until IsOver ends the loop.
        while (!driver.RunUntil(() => IsOver || Hears(), LongestPrelude))
            driver.Tap(Mode == "name" ? "Asked" : "SoundTile");
        return IsOver ? null : heard;
    }

    void Answer(JsonTree item, bool isRight)
    {
        switch (Mode)
        {
            case "sides":
                // For "L", right gives Left and wrong gives Right; for any other side it is the
                // reverse.
                var side = item["side"].Text == "L" == isRight ? "Sides/Left" : "Sides/Right";
                driver.Drag(Middle("Hub/SoundTile"), Middle(side), 0.3);
                break;
            case "pick":
                driver.Tap(isRight ? "Choice1" : "Choice2");
                break;
            case "name":
                var names = item["choices"].Select(choice => choice["name"].Text);
                driver.Tap($"Key{names.First(name => name == item["answer"].Text == isRight)}");
                break;
            default:
                foreach (var (place, piece) in item["form"].Index())
                {
                    // A wrong form gets a different piece in each slot: 1 becomes 2, 2 becomes 1,
                    // 3 becomes 2.
                    driver.Drag(Middle($"Piece{(isRight ? piece.AsInt : piece.AsInt % 2 + 1)}"), Middle($"Slot{place + 1}"), 0.3);
                    driver.Run(0.3);
                }
                driver.Tap("Submit");
                break;
        }
    }

    /// <summary>
    /// Drag is given points here, not names, so the target is waited for and its centre converted
    /// to the screen.
    /// </summary>
    Vector2 Middle(string target) => driver.Sight.Flip(driver.Stage.Screen.ToPixels(driver.Wait(target).WorldRect.Center));
}
