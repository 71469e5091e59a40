/*
 * Turns script text into calls of the driver, one line at a time. RunFile and Run both lead to
 * RunText, which gives each line to RunLine; there the first word looks up an action in the steps
 * table, and the action reads its own arguments from the rest. The app's state lives in the
 * driver, so a line builds on what earlier ones did, and the first failure ends the script. An
 * included file takes the same path again, nested in the step that names it.
 */
using Vesk.App.Device;
using Vesk.Hearing;
using Vesk.Pack;
using Vesk.Server;

namespace Vesk.Drive;

/// <summary>Runs steps written one a line, as docs/driver.md describes them.</summary>
public sealed class Script
{
    readonly Driver driver;
    /// <summary>
    /// Keyed by the first word of a line, in exact case. An action has to read all the words it
    /// accepts, since RunLine treats the rest as an error.
    /// </summary>
    readonly Dictionary<string, Action<Arguments>> steps;

    public Script(Driver driver, TextWriter output)
    {
        this.driver = driver;
        // C# evaluates arguments from left to right and each read removes a word, so the order in
        // a call is the order in the script: `drag 10,20 30,40 0.5` gives two points, then the
        // number. Fallbacks fill in from the end only: `play 0.5` leaves the other two at 0.
        // Target keeps double quotes, which tell a text from a name; Word drops them.
        steps = new()
        {
            ["start"] = Start,
            ["stop"] = _ => driver.Stop(),
            ["wait"] = words => driver.Wait(words.Target(), words.Number(Driver.Patience)),
            ["gone"] = words => driver.Gone(words.Target(), words.Number(Driver.Patience)),
            ["see"] = words => driver.See(words.Word()),
            ["tap"] = Tap,
            ["drag"] = words => driver.Drag(words.Point(), words.Point(), words.Number()),
            ["wheel"] = words => driver.Wheel(words.Point(), (float)words.Number(), words.Number(0)),
            ["pinch"] = words =>
                driver.Pinch(words.Point(), (float)words.Number(), (float)words.Number(), words.Number()),
            ["hand"] = words => driver.Hand = words.Choice<Hand>() == Hand.Finger ? 1 : Input.Mouse,
            ["type"] = words => driver.Type(words.Word()),
            ["key"] = words =>
                driver.Press(words.Choice<Key>(), words.IsEmpty ? KeyModifiers.None : words.Choice<KeyModifiers>()),
            ["board"] = words => driver.ReachLoginBoard(words.IsEmpty ? Instrument.Guitar : words.Choice<Instrument>()),
            ["sign-in"] = words => driver.SignIn(words.IsEmpty ? Instrument.Guitar : words.Choice<Instrument>()),
            ["newcomer"] = words =>
                driver.SignIn(words.IsEmpty ? Instrument.Guitar : words.Choice<Instrument>(), withGuides: true),
            ["guides"] = words => driver.UseGuides(words.Word() != "off"),
            ["signed-in"] = _ => driver.WaitSignedIn(),
            ["type-code"] = _ => driver.TypeSmsCode(),
            ["run"] = words => driver.Run(words.Number()),
            ["lag"] = words => driver.Lag(words.Number()),
            ["shot"] = words => driver.Shot(words.Word()),
            ["tree"] = words => output.Write(driver.Tree(words.OptionalWord())),
            ["faint"] = _ => output.Write(driver.FaintTexts()),
            ["hear"] = words => driver.Hear(words.Word()),
            ["play"] = words => driver.Play(words.Number(1), words.Number(0), words.Number(0)),
            ["play-along"] = words => driver.PlayAlong(words.Number(1), words.Number(0), words.Number(0)),
            ["exercise"] = words => driver.OpenExercise((int)words.Number(), (int)words.Number()),
            ["solve"] = words =>
                driver.Solve(words.Number(1), words.Number(double.MaxValue), words.Number(0), words.Number(0)),
            ["detune"] = words => driver.Room.Player.Cents = words.Number(),
            ["pluck"] = words => driver.Pluck((int)words.Number(), words.Number(0), words.Number(2)),
            ["strike"] = words => driver.Strike((int)words.Number(), words.Number(0.5)),
            ["microphone"] = words => driver.Room.MicrophoneConnected = words.Word() != "off",
            ["speaker"] = ChangeSpeaker,
            ["leak"] = words => driver.Room.Leak = (float)words.Number(),
            ["allow"] = _ => driver.Act(() => DevicePermissions.Set(PermissionUtils.Microphone, true)),
            ["latency"] = words => driver.Act(() => AndroidAgent.SetLatency((int)words.Number())),
            ["server"] = SwitchServer,
            ["publish"] = words => driver.Publish(words.Word(), words.Word()),
            ["date"] = words => driver.AdvanceDate(words.Number()),
            ["window"] = words => driver.Resize((int)words.Number(), (int)words.Number()),
            ["pick"] = words => driver.Devices.NextFile = Path.GetFullPath(words.Word()),
            ["expect"] = words => driver.Expect(words.Word()),
            ["include"] = words => RunFile(words.Word()),
            ["open"] = words => driver.Open(words.Choice<VeskPanel>()),
            ["show"] = words => driver.Show(words.Word()),
            ["pass"] = words =>
                driver.Server.Backstage.PassLessons(Learner, words.Word(), (int)words.Number(), (int)words.Number(0)),
            ["advance"] = words => driver.Advance((int)words.Number(), (int)words.Number(0)),
            ["map"] = words => driver.OpenMap(words.OptionalWord()),
            ["course"] = words => driver.OpenCourse((int)words.Number(), words.OptionalWord()),
            ["lesson"] = words => driver.LaunchLesson((int)words.Number(), (int)words.Number(), words.OptionalWord()),
            ["credit"] = words => driver.Server.Backstage.Credit(Learner, (int)words.Number(), (int)words.Number(0)),
            ["done"] = words => driver.Server.Backstage.CompleteSteps(Learner, words.Rest()),
        };
    }

    enum Hand { Mouse, Finger }

    /// <summary>
    /// Built from the checkout's root, so shared scripts are found from any working folder.
    /// </summary>
    static string SharedScripts => Path.Combine(Checkout.Root, "tools", "Drive", "scripts");

    /// <summary>
    /// Asked anew at each use, because a script can sign in another learner midway. Before the
    /// first start, Server throws.
    /// </summary>
    string Learner => driver.Server.Backstage.LatestLearnerId;

    /// <summary>Runs a file, or the script of that name in tools/Drive/scripts.</summary>
    public void RunFile(string name)
    {
        // A file of exactly that name wins over a shared script: `include login` tries login in
        // the working folder, then the shared login.drive.
        var file = new[] { name, Path.Combine(SharedScripts, name + ".drive") }.FirstOrDefault(File.Exists)
            ?? throw new DriveException($"There is no script {name}.");
        RunText(File.ReadAllText(file), Path.GetFileName(file));
    }

    /// <summary>Runs steps in their order; one of them may be a text with a step to a line.</summary>
    /// <exception cref="DriveException">A step failed; the message begins with its line.</exception>
    public void Run(params string[] steps) => RunText(string.Join('\n', steps), "script");

    void RunText(string text, string name)
    {
        foreach (var (index, line) in text.Split('\n').Index())
        {
            try
            {
                RunLine(new Arguments(line));
            }
            catch (Exception failure) when (failure is DriveException or FormatException or IOException or SoundFileException)
            {
                // A failure in an included file is wrapped once more by the line that included it,
                // so the message leads from the outer line to the inner one and then the cause.
                // Exceptions of other kinds pass through unchanged.
                throw new DriveException($"{name}:{index + 1}: {line.Trim()}\n{failure.Message}");
            }
        }
    }

    void RunLine(Arguments words)
    {
        // Blank lines and lines with only a comment have no words.
        if (words.OptionalWord() is not { } name)
            return;
        if (!steps.TryGetValue(name, out var step))
            throw new FormatException($"There is no step '{name}'; did you mean '{Spelling.Nearest(name, steps.Keys)}'?");
        step(words);
        // Can be checked only now, as the step alone knows how many words it takes; by then it has
        // already had its effect.
        if (!words.IsEmpty)
            throw new FormatException($"'{words.Word()}' is one argument too many.");
    }

    void ChangeSpeaker(Arguments words)
    {
        var name = words.Word();
        driver.Room.SpeakerConnected = name != "off";
        // Without a number, only the connection changes. `speaker Buds 180` also sets the name and
        // a round trip of 0.18 s, as the number is in milliseconds.
        if (!words.IsEmpty)
        {
            driver.Room.SpeakerName = name;
            driver.Room.RoundTrip = words.Number() / 1000;
        }
    }

    /// <summary>
    /// Options may come in any order. Without --data the driver stays with the folder in use, or
    /// its temporary one at first; without --channel the launch options keep their own. A mistyped
    /// option is left over, and RunLine reports it after the start.
    /// </summary>
    void Start(Arguments words) => driver.Start(new StartOptions
    {
        DataFolder = words.Option("--data"),
        Installation = words.Option("--installation") ?? "app",
        Region = words.Option("--region") ?? VeskRegion.CN,
        Channel = words.Option("--channel"),
        PushMessage = words.Option("--push") ?? "",
        Bare = words.Flag("--bare"),
    });

    void Tap(Arguments words)
    {
        // Has to look before reading, as Target would remove the word. `tap 100,200` is a point,
        // but `tap "1,2"` is a text, because the quotes are still there.
        if (words.IsPointNext)
            driver.Tap(words.Point());
        else
            driver.Tap(words.Target(), words.Number(Driver.Patience));
    }

    void SwitchServer(Arguments words)
    {
        // The word only selects a method here, so an unknown one throws before the server is
        // stopped or started.
        Action action = words.Word() switch
        {
            "stop" => driver.Server.Stop,
            "start" => driver.Server.Resume,
            _ => throw new FormatException("The server can stop or start."),
        };
        action();
    }
}
