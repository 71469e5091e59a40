/*
 * Runs a server of its own for each test, in a fresh temporary folder with a standing clock, and
 * signs a first client in on it. xUnit creates the class anew for each test, so the constructor
 * and Dispose enclose one test. Derived tests talk to the server through App or further clients
 * from Install, and move time with Server.AdvanceClock. Write and Query reach the files behind the
 * replies.
 */
using Microsoft.Data.Sqlite;

namespace Vesk.Server.Tests;

/// <summary>Gives each test a server of its own, whose clock stands on a Wednesday morning, and a signed-in learner.</summary>
public abstract class ServerTest : IDisposable
{
    protected const string StudyMap = "GuitarStudyMap";

    protected static readonly TimeSpan Day = TimeSpan.FromDays(1);
    protected static readonly byte[] Png = [0x89, .. "PNG and so on"u8];

    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("vesk-server-");
    readonly List<TestClient> clients = [];

    protected ServerTest()
    {
        Options = new ServerOptions
        {
            DataFolder = Path.Combine(folder.FullName, "data"),
            ContentFolder = Path.Combine(folder.FullName, "content"),
            MediaFolder = Path.Combine(folder.FullName, "media"),
            MayMove = true,
            Clock = new StoppedClock(),
            MakePrivateKey = PrivateKeys.Shared,
        };
        Server = LocalServer.Start(Options);
        App = Install().SignIn();
    }

    protected ServerOptions Options { get; }

    protected LocalServer Server { get; }

    protected TestClient App { get; }

    public void Dispose()
    {
        // Clients go first, then the server, and the folder last, because files still open in it
        // could make the deletion fail.
        clients.ForEach(client => client.Dispose());
        Server.Dispose();
        folder.Delete(recursive: true);
    }

    protected static string Coins(TestClient app) => app.Profile().Text("userAssetsInfo.pickCoin");

    protected TestClient Install(string? visitorId = null, string? device = null)
    {
        // Omitted ids are made up, so the client counts as a new installation; passing another
        // client's id makes the two share it. The caller still has to sign it in.
        clients.Add(new TestClient(Server.DataFolder) { VisitorId = visitorId ?? Ids.New(), Device = device ?? Ids.New() });
        return clients[^1];
    }

    protected void Restart()
    {
        Server.Stop();
        Server.Resume();
    }

    /// <summary>Writes below "data", "content" or "media".</summary>
    protected void Write(string name, string text)
    {
        var path = Path.Combine(folder.FullName, name);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        // The text goes to a draft that is then renamed, so a reader of the final path doesn't
        // meet a half-written file.
        File.WriteAllText(path + ".draft", text);
        File.Move(path + ".draft", path, overwrite: true);
    }

    /// <summary>Runs SQL on a file of the data folder, for what no reply gives back.</summary>
    protected List<string[]> Query(string file, string script)
    {
        // Without pooling, disposing the connection closes the file, which a pooled connection
        // could keep open past the deletion of the folder.
        using var connection = new SqliteConnection($"Data Source={Path.Combine(Server.DataFolder, file)};Pooling=False");
        connection.Open();
        using var command = new SqliteCommand(script, connection);
        using var reader = command.ExecuteReader();
        var rows = new List<string[]>();
        while (reader.Read())
            rows.Add([.. Enumerable.Range(0, reader.FieldCount).Select(column => reader.GetValue(column).ToString()!)]);

        return rows;
    }

    sealed class StoppedClock : TimeProvider
    {
        public override TimeZoneInfo LocalTimeZone =>
            TimeZoneInfo.CreateCustomTimeZone("Taipei", TimeSpan.FromHours(8), null, null);

        /// <summary>
        /// 02:00 UTC is 10:00 in the zone above, eight hours ahead.
        /// </summary>
        public override DateTimeOffset GetUtcNow() => new(2027, 3, 3, 2, 0, 0, TimeSpan.Zero);
    }
}
