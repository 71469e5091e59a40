using System.Security.Cryptography;
using System.Text;

namespace Vesk.Server.Tests;

public class MigrationTests : ServerTest
{
    [Fact]
    public void ADataFileOfVersionOneKeepsAllItHeldAndACopyStays()
    {
        var lesson = App.Lessons(StudyMap, 0)[1].Text("_id");
        var product = App.Get("product/listAllProductsV2").List("package.products")[0].Text("productId");
        var visitor = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(App.VisitorId)));
        using var schema = new StreamReader(typeof(LocalServer).Assembly.GetManifestResourceStream("001.sql")!);
        ReplaceDataFile(
            $"""
             {schema.ReadToEnd()};
             insert into learners values ('old', '23456789', '小雨', '', 'CN', '', '', 0, null, 0);
             insert into identities values ('visitor', '{visitor}', 'old');
             insert into runs
             values ('old', '{lesson}', 'Guitar', '{StudyMap}', 'practice', 0.75, 1, 1, 1, 9, 75, '2027-03-01', 0);
             insert into orders values ('order', '20270301abc', 'old', '{product}', 198, null, 0);
             insert into ledger values ('old', 'pickCoin', 200, 'order', 'order', 0);
             insert into marks values ('old', 'OwnedMap', '{StudyMap}', '', 0);
             pragma user_version = 1
             """);

        Server.Resume();

        var profile = App.SignIn().Profile();
        Assert.Equal(("小雨", "0", "200"), (profile.Text("nickname"), profile.Text("avatarFrame"), Coins(App)));
        Assert.Equal("0.75", App.Lessons(StudyMap, 0)[1].Text("highestScore"));
        Assert.Equal("20270301abc", App.Get("product/listAllProductsV2").List("package.products")[^1].Text("orderInfo.orderId"));
        App.Post("address/createOne", new { orderId = "order", name = "小雨" });
        Assert.Equal([["1"]], Query("vesk.db.version-1", "pragma user_version"));
        Assert.Equal([["小雨"]], Query("vesk.db.version-1", "select nickname from learners"));
    }

    [Fact]
    public void ADataFileOfANewerServerIsLeftAlone()
    {
        ReplaceDataFile("create table future (thing); pragma user_version = 999");

        Assert.Throws<InvalidDataException>(Server.Resume);
        Assert.Equal([["future"]], Query("vesk.db", "select name from sqlite_master"));
    }

    private void ReplaceDataFile(string script)
    {
        Server.Stop();
        File.Delete(Path.Combine(Server.DataFolder, "vesk.db"));
        Query("vesk.db", script);
    }
}
