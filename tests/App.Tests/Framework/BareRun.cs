using Vesk.App.Framework;
using Vesk.App.Start;
using Vesk.Scene;

namespace Vesk.App.Tests.Framework;

/// <summary>A stage with a data folder of its own, on which nothing has been started.</summary>
public abstract class BareRun : IDisposable
{
    protected BareRun() => Restart();

    protected string Folder { get; } = Directory.CreateTempSubdirectory("vesk-").FullName;

    protected Stage Stage { get; private set; } = null!;

    protected List<Exception> Failures { get; } = [];

    public void Dispose()
    {
        Stage.Dispose();
        Directory.Delete(Folder, recursive: true);
        GC.SuppressFinalize(this);
    }

    /// <summary>Ends the run and begins another on the same data.</summary>
    protected void Restart(string region = "CN", bool isRegionOfSystem = false)
    {
        Stage?.Dispose();
        Stage = new Stage(random: new Random(1));
        Stage.Failed += (_, failure) => Failures.Add(failure);
        VeskApp.Prepare(new LaunchOptions(Path.Combine(Folder, "content"), Folder)
        {
            Region = region, IsRegionOfSystem = isRegionOfSystem,
        });
    }
}
