/*
 * Damages, deletes or blocks the database and its copies, and checks what is still there after the
 * next start. The usual path is to give the learner something countable, stop the server, spoil
 * vesk.db on disk, and restart. The running server makes its copies in the background, so the
 * tests wait for a file time or a line in the log before they go on. Where the copy is gone as
 * well, accounts and keys are checked instead of balances.
 */
using System.Text;

namespace Vesk.Server.Tests;

public class RescueTests : ServerTest
{
    /// <summary>
    /// An upper limit for work in the background. The waits end as soon as their condition holds.
    /// </summary>
    static readonly TimeSpan Patience = TimeSpan.FromMinutes(1);

    string Copy => Path.Combine(Server.DataFolder, "vesk.db.copy");

    [Theory]
    [InlineData("runs_by_day")]
    [InlineData("ledger")]
    [InlineData("sqlite_master")]
    public void A_damaged_page_costs_nothing_after_an_orderly_end_and_is_told_once(string owner)
    {
        App.Profile();
        Server.Backstage.Credit(App.UserId, pickCoins: 77, biscuits: 0);
        Server.Stop();
        Overwrite(owner);

        // The first restart meets the damage and mends it. The same is done once more, and still
        // only one notice may be waiting.
        Restart();
        Server.Stop();
        Overwrite(owner);
        Restart();

        Assert.Equal("77", Coins(App));
        var told = Assert.Single(App.Get("standIn/listNotices").List("notices"));
        Assert.Contains("可能少了一些", told.Text("text"));
        App.Post("standIn/readNotice", new { noticeId = told.Text("_id") });
        Assert.Empty(App.Get("standIn/listNotices").List("notices"));
    }

    [Fact]
    public void Damage_that_a_copy_finds_costs_nothing_that_is_done_afterwards()
    {
        Server.Backstage.Credit(App.UserId, pickCoins: 50, biscuits: 0);
        Restart();
        App.Profile();
        // The server is running and doesn't know of this. The jump of the clock and the new step
        // make it try a copy, which then comes upon the damaged page.
        Overwrite("runs");
        Server.AdvanceClock(TimeSpan.FromMinutes(6));
        Server.Backstage.CompleteSteps(App.UserId, "step");
        AwaitInLog("could not be copied");

        // Credited after the failed copy. Going back to an older state alone would lose these 7,
        // so 57 shows that later work is kept too.
        Server.Backstage.Credit(App.UserId, pickCoins: 7, biscuits: 0);
        Restart();

        Assert.Equal("57", Coins(App));
        Assert.Single(App.Get("standIn/listNotices").List("notices"));
    }

    [Theory]
    [InlineData(6)]
    [InlineData(-60)]
    public void What_was_done_five_minutes_ago_is_in_the_copy_though_nobody_does_anything_more(int minutesByTheClock)
    {
        AwaitCopy();
        Server.Backstage.Credit(App.UserId, pickCoins: 77, biscuits: 0);
        // A clock that was put back by an hour must not hold up the copy any more than one that
        // moved on.
        Server.AdvanceClock(TimeSpan.FromMinutes(minutesByTheClock));
        App.Post("/log/logs/create", new { logType = "test" });

        AwaitCopy();
        Assert.Single(Query("vesk.db.copy", "select * from ledger where amount = 77"));
    }

    [Theory]
    [InlineData("missing")]
    [InlineData("empty")]
    [InlineData("cut")]
    [InlineData("zeros")]
    [InlineData("junk")]
    [InlineData("swapped")]
    [InlineData("changed")]
    [InlineData("retyped")]
    public void However_the_data_file_is_damaged_all_that_its_copy_holds_is_there_again(string damage)
    {
        var product = App.Get("product/listAllProductsV2").List("package.products")[0];
        // Makes sure that the orders have a row to lose.
        App.Post("product/buyOne", new { productId = product.Text("productId") });
        Restart();
        App.Profile();
        Server.Stop();
        var rows = Rows();
        var path = Path.Combine(Server.DataFolder, "vesk.db");
        var pages = File.ReadAllBytes(path).Chunk(4096).ToArray();
        // The fixed seed hits the same places on each run with the same data. GetItems may draw a
        // page more than once.
        var chance = new Random(1);
        foreach (var hit in chance.GetItems([.. Enumerable.Range(0, pages.Length)], 10))
        {
            // "changed" raises those bytes by one whose offset modulo 1000 is the page's index: on
            // page 7 the offsets 7, 1007, 2007, 3007 and 4007. The kinds not named here leave the
            // pages alone and take effect below.
            pages[hit] = damage switch
            {
                "zeros" => new byte[4096],
                "junk" => [.. Enumerable.Range(0, 4096).Select(_ => (byte)chance.Next(256))],
                "swapped" => pages[chance.Next(pages.Length)],
                "changed" => [.. pages[hit].Select((each, place) => place % 1000 == hit ? (byte)(each + 1) : each)],
                _ => pages[hit],
            };
        }

        var left = damage is "empty" ? 0 : damage is "cut" ? pages.Length / 3 : pages.Length;
        File.WriteAllBytes(path, [.. pages[..left].SelectMany(page => page)]);
        if (damage is "missing")
            File.Delete(path);
        // The pages stay well-formed, and only the type of one schema entry is wrong.
        if (damage is "retyped")
            Query("vesk.db", "pragma writable_schema = on; update sqlite_master set sql = cast(sql as blob) where name = 'runs'");

        Restart();
        Server.Stop();

        // Rows may have been added by the restart, but none of the earlier ones may be gone.
        Assert.Empty(rows.Except(Rows()));

        List<string> Rows() => [.. new[] { "runs", "ledger", "orders", "sessions" }.SelectMany(table =>
            Query("vesk.db", $"select '{table}', * from {table}").Select(row => string.Join('|', row)))];
    }

    [Fact]
    public void A_damaged_copy_gives_way_to_that_of_the_day_before()
    {
        // Each round ends with a restart on a new day, so the copy of the day before differs from
        // the latest by the last credit.
        foreach (var coins in new[] { 10, 20, 30 })
        {
            Server.Backstage.Credit(App.UserId, coins, biscuits: 0);
            Server.AdvanceClock(Day);
            App.Profile();
            Restart();
        }

        Server.Stop();
        File.Delete(Path.Combine(Server.DataFolder, "vesk.db"));
        Write("data/vesk.db.copy", "damaged");

        Server.Resume();

        // 10 + 20 from the older copy. The last 30 were only in the two files that are spoiled.
        Assert.Equal("30", Coins(App));
    }

    [Fact]
    public void A_copy_that_failed_is_made_as_soon_as_possible()
    {
        Server.Stop();
        File.Delete(Copy);
        // A folder of that name stands where the copy should go, so that making it fails.
        Directory.CreateDirectory(Copy);
        Server.Resume();
        App.Profile();
        AwaitInLog("could not be copied");

        Directory.Delete(Copy);
        Server.AdvanceClock(TimeSpan.FromMinutes(2));

        Assert.True(SpinWait.SpinUntil(() => App.Profile() is not null && File.Exists(Copy), Patience));
    }

    [Fact]
    public void No_file_remembers_a_deleted_account()
    {
        Restart();
        Server.AdvanceClock(Day);
        App.Profile();
        Restart();
        // Shows that the search does find the ID before the deletion, as the empty result below
        // would otherwise prove nothing.
        Assert.NotEmpty(Holders());

        App.Post("user/applyForDeletion");
        Server.Stop();

        Assert.Empty(Holders());
        Assert.True(File.Exists(Copy));

        // Searches the raw bytes of the database and all its copies, so remains in pages that no
        // query reaches count as well.
        IEnumerable<string> Holders() => Directory.GetFiles(Server.DataFolder, "vesk.db*").Where(file =>
            File.ReadAllBytes(file).AsSpan().IndexOf(Encoding.UTF8.GetBytes(App.UserId)) >= 0);
    }

    [Fact]
    public void Whoever_deletes_an_account_beside_unnoticed_damage_takes_nothing_from_others()
    {
        var other = Install().SignIn();
        Server.Backstage.Credit(other.UserId, pickCoins: 77, biscuits: 0);
        Restart();
        Server.AdvanceClock(TimeSpan.FromMinutes(1));
        App.Profile();
        AwaitCopy();
        Overwrite("runs_by_day");

        App.Post("user/applyForDeletion");
        Restart();

        Assert.Equal("77", Coins(other));
        // The mending must not bring the deleted account back from a copy.
        Assert.Equal(ErrorCodes.NoSession, App.TryGet("map/list").Code);
        // No damaged file may be kept aside here, since it could still hold the deleted account.
        Assert.Empty(Directory.GetFiles(Server.DataFolder, "vesk.db.damaged-*"));
    }

    [Fact]
    public void An_unreadable_data_file_is_set_aside_and_the_keys_stay()
    {
        Server.Stop();
        File.Delete(Copy);
        Write("data/vesk.db", new string('x', 5000));

        Server.Resume();

        // The answer is an orderly refusal for want of a session, so the request could still be
        // read with the old keys.
        Assert.Equal(ErrorCodes.NoSession, App.TryGet("map/list").Code);
        Assert.Equal(5000, new FileInfo(Assert.Single(Directory.GetFiles(Server.DataFolder, "vesk.db.damaged-*"))).Length);
        Assert.Contains("damaged", File.ReadAllText(Path.Combine(Server.DataFolder, "server.log")));
    }

    [Fact]
    public void Damaged_keys_give_way_to_new_ones_and_cost_nobody_the_account()
    {
        Server.Stop();
        var path = Path.Combine(Server.DataFolder, "keys.json");
        // Cuts the JSON off in the middle. The file must have at least 1000 characters for this.
        Write("data/keys.json", File.ReadAllText(path)[..1000]);

        Server.Resume();

        Assert.Equal("0", Coins(App));
        // A new installation with the same visitor ID gets the same account.
        Assert.Equal(App.UserId, Install(App.VisitorId).SignIn().UserId);
    }

    /// <summary>Waits for the copy that is made at the present time.</summary>
    void AwaitCopy() =>
        Assert.True(SpinWait.SpinUntil(() => File.GetLastWriteTimeUtc(Copy) == Server.Now.UtcDateTime, Patience));

    void AwaitInLog(string text)
    {
        var log = Path.Combine(Server.DataFolder, "server.log");
        Assert.True(SpinWait.SpinUntil(() => File.Exists(log) && File.ReadAllText(log).Contains(text), Patience));
    }

    /// <summary>Fills the first page of a table or index with zeros.</summary>
    void Overwrite(string owner)
    {
        // sqlite_master doesn't list itself, so max gives null for it, and page 1, where its root
        // lies, is taken instead.
        var page = Query("vesk.db", $"select ifnull(max(rootpage), 1) from sqlite_master where name = '{owner}'")[0][0];
        using var file = File.OpenWrite(Path.Combine(Server.DataFolder, "vesk.db"));
        // SQLite counts pages from 1, so page 3 begins at byte 8192.
        file.Position = (int.Parse(page) - 1) * 4096;
        file.Write(new byte[4096]);
    }
}
