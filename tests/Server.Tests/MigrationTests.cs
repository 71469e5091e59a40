/*
 * Guards the SQL scripts embedded in the server's assembly and the version check on the data file.
 * One test takes a digest of each script and compares it with the table kept here, and fails with
 * instructions when they differ. The other puts a database with a higher user_version into the
 * folder of a stopped server and expects the start to refuse it unaltered.
 */
using System.Security.Cryptography;
using System.Text;

namespace Vesk.Server.Tests;

public class MigrationTests : ServerTest
{
    /// <summary>Digests of the scripts with which learners' tables were made.</summary>
    static readonly Dictionary<string, string> Released = new()
    {
        ["011.sql"] = "2013357f40c81d5c",
    };

    [Fact]
    public void No_released_script_changes()
    {
        var server = typeof(LocalServer).Assembly;
        // The union with the table's keys also visits names that are listed but no longer
        // embedded.
        foreach (var name in server.GetManifestResourceNames().Where(name => name.EndsWith(".sql")).Union(Released.Keys))
        {
            // A listed name without a resource reads as empty text, and so reaches the assertion
            // instead of ending in a null argument.
            using var script = new StreamReader(server.GetManifestResourceStream(name) ?? Stream.Null);
            // Line endings are unified first, so that a checkout with CRLF gives the same digest
            // as one with LF.
            var text = script.ReadToEnd().ReplaceLineEndings("\n");
            var digest = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text)))[..16];
            Assert.True(
                Released.GetValueOrDefault(name) == digest,
                Released.ContainsKey(name)
                    ? $"{name} has changed, but doesn't run again on the data that learners have, and so locks them out. "
                        + "Take the change back, and put it into the next numbered script in src/Server/Storage/Migrations. "
                        + $"Only if {name} was never released, change its digest above to \"{digest}\"."
                    : $"{name} is new. Add [\"{name}\"] = \"{digest}\" above, so that nobody changes it once it is released.");
        }
    }

    [Fact]
    public void A_data_file_of_a_newer_server_is_left_alone()
    {
        Server.Stop();
        File.Delete(Path.Combine(Server.DataFolder, "vesk.db"));
        Query("vesk.db", "create table future (thing); pragma user_version = 999");

        Assert.Throws<InvalidDataException>(Server.Resume);
        // The schema holds just the one table, so the refused start has created none of its own.
        Assert.Equal([["future"]], Query("vesk.db", "select name from sqlite_master"));
    }
}
