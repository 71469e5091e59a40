using Vesk.App.Learning;
using Vesk.Hearing;

namespace Vesk.Journeys;

/// <summary>A journey of someone who learns the keyboard, in a room where the microphone also hears the speaker.</summary>
public abstract class KeyboardJourney : Journey
{
    const float Leak = 0.2f;

    protected MusicEngine Engine => App.Room.Engine;

    protected ScoredState LessonState => (ScoredState)App.Playground.GetLessonState()!;

    /// <summary>The key that the pitch drill asks for, which a learner would know by eye or ear; 0 between questions.</summary>
    static int AskedKey => Peek("local asked = (PianoTrainerPanel.newest.run or {}).asked; return asked and asked.midis[1] or 0");

    protected void OpenLesson(int course, int lesson)
    {
        Do("sign-in keyboard", "include learner", $"advance {course} {lesson}");
        UseSpeaker();
        App.LaunchLesson(course, lesson);
    }

    protected void UseSpeaker() => App.Room.Leak = Leak;

    protected void WaitForEngine(PlayState state, double seconds = Driver.Patience) =>
        App.WaitUntil(() => Engine.State == state, $"the engine to be {state}", seconds);

    protected int Marks(string kind) => App.Stage.Root["Staff/Page/Marks"].Children.Count(mark => mark.Name == kind);

    /// <summary>Goes through the pitch drill; the answer gets the number of the question, from 0, and its key.</summary>
    protected void DrillPitches(int questions, Action<int, int> answer)
    {
        for (var question = 0; question < questions; question++)
        {
            App.WaitUntil(() => AskedKey != 0, "a question");
            var key = AskedKey;
            // The question reaches the microphone too.
            App.Room.Player.Play(Timbre.Piano, [key], 0.8, delay: 0.1);
            App.Run(0.6);
            Assert.Equal(0, Peek($"return PianoTrainerPanel.newest.piano.keys[{key}].isHeard and 1 or 0"));
            App.Run(0.6);
            Assert.Equal(key, AskedKey);
            answer(question, key);
            Assert.Equal(0, AskedKey);
        }
        Do("wait ScorePanel", "run 5");
    }

    static int Peek(string code)
    {
        LuaUtils.GetLuaEnv().DoString($"function Peek() {code} end");
        return LuaUtils.CallGlobal("Peek")[0].Read<int>();
    }
}
