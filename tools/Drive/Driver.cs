using System.Collections.Concurrent;
using Vesk.App.Practice;
using Vesk.Hearing;
using Vesk.Pack;
using Vesk.Protocol;
using Vesk.Server;

namespace Vesk.Drive;

/// <summary>
/// Runs the real app with a server of its own, without window or sound card, on a stepped clock. Any number can run side by side.
/// Every step throws a <see cref="DriveException"/> when it fails or the app logs an error that wasn't expected.
/// </summary>
public sealed partial class Driver : IDisposable
{
    static readonly TimeSpan LongestWork = TimeSpan.FromMinutes(10);

    readonly SteppedCalendar calendar = new();
    readonly ConcurrentQueue<string> errors = new();

    readonly List<string> expectedErrors = [];
    readonly string temporaryFolder = Path.Combine(Path.GetTempPath(), $"vesk-drive-{Guid.NewGuid():N}");
    LocalServer? server;
    SteppedRoom? room;
    Stage? stage;
    StartOptions? lastStart;
    string? dataFolder;
    int starts;

    /// <summary>The clock goes on while films are being made, which a test holds back.</summary>
    public bool HoldsFilms { get; set; }

    /// <summary>The content that the app was shipped with.</summary>
    public string ContentFolder { get; init; } = Checkout.Packed;

    /// <summary>The content that the server offers as an update; without one, the shipped content.</summary>
    public string? ContentStore { get; set; }

    /// <summary>The songs and videos that the server has.</summary>
    public string MediaFolder { get; init; } = Checkout.Media;

    /// <summary>The server of the data folder in a process of its own, in place of one in this process.</summary>
    public ServerDoor? OtherServer { get; init; }

    /// <summary>Where the picture of a failure goes.</summary>
    public string FailurePicture { get; init; } =
        Path.Combine(Checkout.Root, "build", "drive", $"{Guid.NewGuid():N}.png");

    public StandInDevices Devices { get; } = new();

    /// <summary>What the scene found missing or damaged; that alone fails no step.</summary>
    public ConcurrentQueue<string> Warnings { get; } = new();

    public bool IsRunning => stage is not null;

    /// <summary>The running app. Reading it makes it the current stage, so that the app's static members can be used.</summary>
    public Stage Stage
    {
        get
        {
            var running = stage ?? throw new DriveException("The app is not running.");
            running.MakeCurrent();
            return running;
        }
    }

    public LocalServer Server => server ?? throw new DriveException("The app has not been started.");

    /// <summary>Speaker, microphone and the learner's instrument.</summary>
    public SteppedRoom Room => room ?? throw new DriveException("The app has not been started.");

    public void Start(StartOptions? options = null)
    {
        lastStart = options ??= new StartOptions();
        Stop();
        UseData(Path.GetFullPath(options.DataFolder ?? dataFolder ?? temporaryFolder));
        stage = new Stage(new Clock(calendar), new Random(++starts));
        stage.Failed += (path, failure) => errors.Enqueue($"{path}: {failure}");
        stage.Warned += Warnings.Enqueue;
        AppLog.Current.ErrorWritten += errors.Enqueue;
        Devices.OfferTo(stage);
        room = new SteppedRoom();
        // In the driver the device's latency counts as measured.
        stage.Provide(room.Engine).RoundTrip = room.RoundTrip;
        Act(() => Launch(options));
    }

    /// <summary>Ends the app as closing its window would. The server goes on.</summary>
    public void Stop()
    {
        End();
        ThrowLoggedErrors();
    }

    /// <summary>From now on, a logged error that contains this text fails no step.</summary>
    public void Expect(string error) => expectedErrors.Add(error);

    public void Run(double seconds)
    {
        for (var end = Stage.Clock.RealTime + seconds - 1e-6; IsRunning && Stage.Clock.RealTime < end;)
            Frame();
    }

    /// <summary>One frame of that length: the picture stands still for so long, while sound and engine go on.</summary>
    public void Lag(double seconds) => Frame(seconds);

    /// <summary>Runs until the condition holds.</summary>
    /// <param name="what">Completes "waited in vain for".</param>
    public void WaitUntil(Func<bool> condition, string what, double seconds = Patience)
    {
        if (!RunUntil(condition, seconds))
            throw Failure($"Waited {seconds} s in vain for {what}.");
    }

    /// <summary>Plucks a string of the learner's instrument, that many cents too high, and lets it ring.</summary>
    public void Pluck(int midi, double cents = 0, double seconds = 2)
    {
        Act(() => Room.Player.Play(GlobalData.IsUkulele ? Timbre.Ukulele : Timbre.Guitar, [midi], seconds, cents: cents));
        Run(seconds);
    }

    /// <summary>Ends the app and lets the server offer an update in which one file of the content has one more line.</summary>
    public void Publish(string file, string line)
    {
        Stop();
        ExtendUpdate(file, line);
        if (server is not null)
            RestartServer();
    }

    /// <summary>Adds a line to the update that the server already offers, while the app runs.</summary>
    public void ExtendUpdate(string file, string line)
    {
        var shipped = PackOptions.OfCheckout();
        var update = shipped with
        {
            Content = Path.Combine(temporaryFolder, "content"), Output = Path.Combine(temporaryFolder, "store"),
        };
        if (!Directory.Exists(update.Content))
            IOTools.CopyDirectory(shipped.Content, update.Content);
        File.AppendAllLines(Path.Combine(update.Content, file), [line]);
        if (ContentPacker.Pack(update).Errors is [var mistake, ..])
            throw new DriveException(mistake);
        ContentStore = update.Output;
    }

    /// <summary>Moves the date of app and server.</summary>
    public void AdvanceDate(double days) => calendar.Advance(TimeSpan.FromDays(days));

    /// <summary>Plays a recording into the microphone, until it is over.</summary>
    public void Hear(string file)
    {
        var sound = SoundFile.Read(file);
        Room.Play(sound);
        Run((double)sound.Samples.Length / sound.Channels / sound.SampleRate);
    }

    /// <summary>Does something inside the app, then runs one frame.</summary>
    public void Act(Action action)
    {
        Stage.Guard(action);
        Frame();
    }

    /// <summary>A failure with what is on the screen, and a picture of it.</summary>
    public DriveException Failure(string message)
    {
        if (!IsRunning)
            return new DriveException(message);
        Shot(FailurePicture);
        return new DriveException($"{message}\n{Sight.Summary()}\nPicture: {Path.GetFullPath(FailurePicture)}");
    }

    public void Dispose()
    {
        End();
        server?.Dispose();
        if (Directory.Exists(temporaryFolder))
            Directory.Delete(temporaryFolder, recursive: true);
    }

    void UseData(string folder)
    {
        if (folder == dataFolder)
            return;
        dataFolder = folder;
        calendar.Resume(folder);
        if (OtherServer is null)
            RestartServer();
    }

    void RestartServer()
    {
        server?.Dispose();
        server = LocalServer.Start(new ServerOptions
        {
            DataFolder = Path.Combine(dataFolder!, "server"), Clock = calendar, ContentFolder = ContentStore ?? ContentFolder,
            MediaFolder = MediaFolder, MakePrivateKey = PrivateKeys.Shared, MayMove = true,
        });
    }

    void Launch(StartOptions options)
    {
        var launch = new LaunchOptions(ContentFolder, Path.Combine(dataFolder!, options.Installation))
        {
            DeviceFolder = Path.Combine(dataFolder!, "device"),
            Region = options.Region,
            DeviceModel = "Driver",
            PushMessage = options.PushMessage,
            LocalServer = OtherServer ?? new ServerDoor(Server.DataFolder) { Patience = LongestWork },
            TransferPatience = LongestWork,
        };
        launch = launch with { Channel = options.Channel ?? launch.Channel };
        if (options.Bare)
            VeskApp.Prepare(launch);
        else
            VeskApp.Launch(launch);
    }

    internal bool RunUntil(Func<bool> condition, double seconds)
    {
        for (var end = Stage.Clock.RealTime + seconds; !condition(); Frame())
        {
            if (Stage.Clock.RealTime >= end)
                return false;
        }
        return true;
    }

    void Frame() => Frame(1.0 / Stage.TargetFrameRate);

    void Frame(double seconds)
    {
        var running = Stage;
        if (!running.WaitUntilIdle(LongestWork, HoldsFilms ? running.Shared<UnfinishedFilms>().Count : 0))
            throw Failure($"Work in the background has not ended after {LongestWork.TotalSeconds} s.");
        calendar.Advance(TimeSpan.FromSeconds(seconds));
        Room.Advance(seconds);
        running.Step(seconds);
        if (running.QuitRequested)
            End();
        ThrowLoggedErrors();
    }

    void End()
    {
        if (stage is null)
            return;
        stage.Dispose();
        stage.WaitUntilIdle(LongestWork);
        stage = null;
        Room.Engine.Dispose();
        calendar.Save(dataFolder!);
    }

    void ThrowLoggedErrors()
    {
        while (errors.TryDequeue(out var error))
        {
            if (expectedErrors.Exists(error.Contains))
                continue;
            errors.Clear();
            throw Failure($"The app logged an error: {error}");
        }
    }
}
