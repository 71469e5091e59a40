/*
 * Provides the components with which the tests observe the stage: hooks and operations write
 * "name.hook" through Note into one log, and Take reads and empties it. The log belongs to the
 * current stage, so a test with a new stage starts with an empty one.
 */
using System.Collections;

namespace Vesk.Scene.Tests.Core;

/// <summary>Writes down every hook that it gets.</summary>
public class Probe : Component
{
    public Node? Target;
    public List<Node> Others = [];
    /// <summary>
    /// The hook named here throws after it has been logged.
    /// </summary>
    public string Fails = "";

    public Signal<int> Fired { get; } = new();

    public static List<string> Log => Stage.Current.Shared<List<string>>();

    /// <summary>What was written since the last call.</summary>
    public static string Take()
    {
        var text = string.Join(" ", Log);
        Log.Clear();
        return text;
    }

    /// <summary>
    /// Never ends by itself. The first entry, with number 0, is written before the first wait.
    /// </summary>
    public IEnumerator Count(string label, object? wait)
    {
        for (var i = 0; ; i++)
        {
            Log.Add($"{label}{i}");
            yield return wait;
        }
    }

    protected override void OnCreate() => Note("create");

    protected override void OnEnable() => Note("enable");

    protected override void OnStart() => Note("start");

    protected override void OnDisable() => Note("disable");

    protected override void OnDestroy() => Note("destroy");

    void Whisper(string text) => Note(text);

    void Hear(int number) => Note($"heard{number}");

    protected void Note(string hook)
    {
        Log.Add($"{Node.Name}.{hook}");
        if (hook == Fails)
            throw new InvalidOperationException(hook);
    }
}

/// <summary>
/// Kept apart from Probe because its entries come with the frames and would crowd the logs of tests
/// about other hooks.
/// </summary>
public sealed class FrameProbe : Probe
{
    protected override void FixedUpdate() => Note("fixed");

    protected override void Update() => Note("update");

    protected override void LateUpdate() => Note("late");

    protected override void OnPause(bool paused) => Note($"pause{paused}");
}
