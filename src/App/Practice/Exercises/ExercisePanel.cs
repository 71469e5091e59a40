namespace Vesk.App.Practice;

/// <summary>A script's exercise that can fetch a lesson by itself, for when no station has handed it one.</summary>
public abstract class ExercisePanel : LuaPanel
{
    Action<string, Node>? luaCallback;

    /// <param name="callback">Gets the reply's text and the panel's object. It replaces the one of an earlier call.</param>
    [Scriptable]
    public void SendRequest(Action<string, Node> callback)
    {
        luaCallback = callback;
        LessonRequest().onResponse(text =>
        {
            if (!Node.IsDestroyed)
                luaCallback(text, Node);
        }).send();
    }

    protected virtual string? LessonId => TestRhythm.lessonId;

    protected virtual HttpRequest LessonRequest() =>
        RequestOfUser("/course/listOneLessonByLessonInfo").set("lessonId", LessonId).set("lessonType", "game");

    protected HttpRequest RequestOfUser(string path) => HttpRequest.Get(path).set("userId", app.userManager.me?.id);
}

/// <summary>Find a phrase on the keys.</summary>
public sealed class KeyboardPanel : ExercisePanel;

/// <summary>Find a phrase on the frets.</summary>
public sealed class GuitarPerformPanel : ExercisePanel;

/// <summary>Tap a rhythm in time.</summary>
public sealed class RhythmPanel : ExercisePanel;

/// <summary>Hear a chord and press its name.</summary>
public sealed class ChordPanel : ExercisePanel;
