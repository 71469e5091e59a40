using Vesk.Hearing;

namespace Vesk.Journeys;

/// <summary>The musicality lessons in which a phrase is found on the keys or on the frets.</summary>
public sealed class EchoJourneys : Journey
{
    [Fact]
    public void A_phrase_on_the_keys_costs_a_fifth_for_a_wrong_key_and_half_for_a_glowing_one()
    {
        OpenStation(3);
        const string Turn = "\"在黑键上弹出来\"";
        Do("tap ok", "tap Deny", "tap Go", "wait 'KeyF#4/Lit' 1", $"wait {Turn}");
        Click("C4 G#4 F#4 A#4");
        Do("wait \"2/8\"", $"wait {Turn}");
        Click("F#4 F#4");
        Do("wait \"听一听\" 1", $"wait {Turn}");
        Click("F#4 F#4");
        Do("wait 'KeyA#4/Glow' 1");
        Click("A#4 G#4");
        Click("F#4");
        Do("run 1.8", "wait \"3/8\"", $"wait {Turn}", "run 9", "wait \"听一听\" 2", "wait 'KeyC#5/Glow' 14");
        Click("C#5 A#4");
        Answer(4, Turn, Click, "F#4 G#4 A#4", "C#5 D#5 C#5", "A#4 C#5 A#4 G#4", "D#5 C#5 A#4 F#4", "F#4 G#4 A#4 C#5");

        Assert.Equal("78", Score()); // (0.8 + 0 + 0.5 + 5) / 8
        Do("tap Passed/Next", "wait SingPanel");
    }

    [Fact]
    public void Whoever_answers_on_the_next_beat_and_whoever_corrects_a_mistake_at_once_need_not_wait()
    {
        OpenStation(3);
        Do("tap ok", "tap Deny", "tap Go", "run 2.1"); // Three beats.
        Click("F#4 A#4");
        Do("wait \"2/8\" 8", "wait \"在黑键上弹出来\"");

        Click("C#5 C#5 A#4");
        Do("run 1", "gone \"听一听\" 0");
        Click("C#5 C#5");
        Do("wait \"听一听\" 1", "run 0.5");
        Click("G#4");
        Do("gone \"听一听\" 0");
        Click("F#4");
        Do("wait \"3/8\" 8");
    }

    [Theory]
    [InlineData(3, "在黑键上弹出来", "F#4 A#4", "A#4 G#4 F#4", "C#5 A#4", "F#4 G#4 A#4", "C#5 D#5 C#5", "A#4 C#5 A#4 G#4",
        "D#5 C#5 A#4 F#4", "F#4 G#4 A#4 C#5")]
    [InlineData(7, "弹吉他，或者点指板", "E4 G4", "G4 E4", "E4 D4 B3", "B3 D4 E4", "G4 E4 D4 B3", "E4 G4 E4 D4", "B3 A3 G3 B3",
        "E4 D4 B3 A3")]
    public void Whoever_hears_a_phrase_again_may_play_it_from_its_beginning(int station, string turn, params string[] phrases)
    {
        OpenStation(station);
        Do("tap ok", "tap Allow", "tap Go", "run 0.3");
        Action<string> play = station == 3 ? Click : Pluck;
        foreach (var (index, phrase) in phrases.Index())
        {
            Do($"wait \"{index + 1}/8\"", $"wait \"{turn}\"");
            play(phrase[..phrase.LastIndexOf(' ')]);
            Do("tap Replay", "wait \"听一听\"", $"wait \"{turn}\"");
            play(phrase);
        }

        Assert.Equal("100", Score());
    }

    [Theory]
    [InlineData(3, "在黑键上弹出来", "D#5", "F#4 A#4", "A#4 G#4 F#4", "C#5 A#4", "F#4 G#4 A#4", "C#5 D#5 C#5", "A#4 C#5 A#4 G#4",
        "D#5 C#5 A#4 F#4", "F#4 G#4 A#4 C#5")]
    [InlineData(11, "在琴键上弹出来", "F4", "C4 D4 E4", "E4 D4 C4", "G4 E4 C4", "C4 E4 G4 E4", "E4 G4 C5", "A4 C5 G4", "G4 E4 G4 C5",
        "G4 E4 G4 C5 A4 C5 G4")]
    public void One_slip_costs_a_fifth_though_the_phrase_is_played_from_its_beginning_with_double_clicks(
        int station, string turn, string slip, params string[] phrases)
    {
        OpenStation(station);
        Do("tap ok", "tap Deny", "tap Go", "run 0.3");
        foreach (var (index, phrase) in phrases.Index())
        {
            Do($"wait \"{index + 1}/8\"", $"wait \"{turn}\"");
            Click(phrase[..phrase.LastIndexOf(' ')]);
            App.Run(0.5);
            Click(slip);
            foreach (var key in phrase.Split(' '))
            {
                Click($"{key} {key}");
                App.Run(0.5);
            }
        }

        Assert.Equal("80", Score());
    }

    [Fact]
    public void Whoever_plays_the_first_note_in_place_of_the_next_one_is_shown_that_one()
    {
        OpenStation(3);
        const string Turn = "\"在黑键上弹出来\"";
        Do("tap ok", "tap Deny", "tap Go", "run 0.3", $"wait {Turn}");
        PlayAgain(3);
        Do("wait \"听一听\" 2", $"wait {Turn}");
        PlayAgain(3);
        Do("wait 'KeyA#4/Glow' 0.1");

        void PlayAgain(int times)
        {
            for (; times > 0; times--)
                Do("tap 'KeyF#4'", "run 0.7");
        }
    }

    [Fact]
    public void Whoever_slips_into_another_octave_may_begin_anew_too()
    {
        OpenStation(11);
        Do("tap ok", "tap Allow", "tap Go", "run 1", "strike 60", "strike 74", "strike 60", "strike 74", "strike 60", "run 1");
        Do("gone 'KeyD4/Glow' 0");
    }

    [Fact]
    public void Whoever_finds_the_melody_an_octave_lower_on_the_guitar_is_told_so()
    {
        OpenStation(7);
        Do("tap ok", "tap Allow", "tap Go", "run 0.3", "wait \"弹吉他，或者点指板\"");
        Pluck("E3 G3");
        Do("wait \"低了一个八度\" 1", "gone \"琴键\" 0", "wait \"听一听\" 3", "wait \"低了一个八度\"");
        Pluck("E4");
        Do("wait \"弹吉他，或者点指板\" 1");
    }

    [Fact]
    public void A_phrase_on_the_staff_is_played_on_a_real_piano_too_and_sounds_only_when_it_is_solved()
    {
        OpenStation(11);
        var speaker = App.Stage.Root.Require<AudioSource>("KeyboardPanel/Stage");
        Do("tap ok", "tap Allow", "tap Go", "run 1", "strike 60", "strike 67");
        Click("G4");
        Do("run 0.5", "strike 62");
        Assert.False(speaker.IsPlaying);

        Click("E4");
        App.WaitUntil(() => speaker.IsPlaying, "the phrase to sound", 2);
    }

    [Fact]
    public void Notes_from_a_guitar_and_clicks_on_the_neck_count_alike()
    {
        OpenStation(7);
        const string Turn = "\"弹吉他，或者点指板\"";
        Do("tap ok", "tap Allow", "tap Go", "run 0.3", $"wait {Turn}");
        Pluck("E4 F4 G4");
        Do("wait \"2/8\"", $"wait {Turn}", "tap String1Fret3", "run 0.3", "tap PauseButton");
        Pluck("E4");
        Do("tap Paused", "run 2.5", "tap String2Fret0", "tap String1Fret0", "run 2");
        Answer(3, Turn, Pluck, "E4 D4 B3", "B3 D4 E4", "G4 E4 D4 B3", "E4 G4 E4 D4", "B3 A3 G3 B3", "E4 D4 B3 A3");

        Assert.Equal("95", Score());
        Assert.False(App.Room.Engine.KeysOn);
    }

    [Fact]
    public void Without_the_microphone_the_neck_is_clicked()
    {
        OpenStation(7);
        Do("tap ok", "tap Deny", "tap Go", "run 0.3", "wait \"点指板\"");
        Pluck("E4");
        Assert.False(App.Shows("Found"));
        Do("tap String1Fret0", "tap String1Fret3", "wait \"2/8\"");
    }

    [Fact]
    public void Whoever_plugs_the_microphone_in_later_is_heard_from_then_on()
    {
        App.SignIn(Instrument.Musicality);
        Do("microphone off", "exercise 7 4", "tap ok", "tap \"以后再说\"", "tap Go", "wait \"点指板来弹\"");
        Do("microphone on", "tap ok", "tap Allow", "wait \"弹吉他，或者点指板\"");
        Pluck("E4 G4");
        Do("wait \"2/8\"");
    }

    void OpenStation(int station)
    {
        App.SignIn(Instrument.Musicality);
        App.OpenExercise(station, lesson: 4);
        App.Wait("Go");
    }

    void Answer(int firstRound, string turn, Action<string> play, params string[] phrases)
    {
        foreach (var (index, phrase) in phrases.Index())
        {
            Do($"wait \"{firstRound + index}/8\"", $"wait {turn}");
            play(phrase);
        }
    }

    void Click(string keys)
    {
        foreach (var key in keys.Split(' '))
            Do($"tap 'Key{key}'", "run 0.2");
    }

    void Pluck(string notes)
    {
        foreach (var note in notes.Split(' '))
        {
            App.Room.Player.Play(Timbre.Guitar, ["C D EF G A B".IndexOf(note[0]) + 12 * (note[1] - '0' + 1)], 0.7);
            App.Run(0.7);
        }
    }

    string Score()
    {
        Do("wait Result", "run 2");
        return App.TextOf("Card/Score");
    }
}
