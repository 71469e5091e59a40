namespace Vesk.Server.Tests;

public class MigrationTests : ServerTest
{
    [Fact]
    public void A_data_file_of_a_newer_server_is_left_alone()
    {
        Server.Stop();
        File.Delete(Path.Combine(Server.DataFolder, "vesk.db"));
        Query("vesk.db", "create table future (thing); pragma user_version = 999");

        Assert.Throws<InvalidDataException>(Server.Resume);
        Assert.Equal([["future"]], Query("vesk.db", "select name from sqlite_master"));
    }
}
