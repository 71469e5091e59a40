using Vesk.App.Account;
using Vesk.App.Api;
using Vesk.App.Framework;
using Vesk.App.Learning;
using Vesk.App.Practice;
using Vesk.App.Store;
using Vesk.Drive;
using Vesk.Protocol;

namespace Vesk.Benchmarks;

/// <summary>
/// A learner in a process of its own, who plays, buys and signs in until the process is killed, while the server is killed again
/// and again. Each line that it prints is for a <see cref="Memory"/>.
/// </summary>
sealed class MortalLearner : IDisposable
{
    public const string Argument = "--learner";
    public const string OnlyPays = "payments";

    const string Gift = "\"彩色拨片\"";

    // Both songs of the first course and the course itself pay their biscuits once.
    const int MostForSongs = 14;

    static readonly int[] Lessons = [1, 3];

    readonly ServerLauncher server;
    readonly Driver app;

    MortalLearner(string folder)
    {
        server = new ServerLauncher(Path.Combine(folder, "server"));
        app = new Driver { OtherServer = server };
        app.Start(new StartOptions { DataFolder = folder });
    }

    static VeskUser Me => UserManager.Instance!.me!;

    static PracticeState Song => (PracticeState)PlaygroundManager.Instance!.GetLessonState()!;

    public static void Live(string folder, bool plays)
    {
        using var learner = new MortalLearner(folder);
        new Thread(learner.KillServers) { IsBackground = true }.Start();
        while (true)
        {
            learner.SignIn();
            if (plays)
                learner.Play();
            learner.Buy();
            learner.Exchange();
            learner.app.Act(UserManager.Instance!.LogOutReset);
        }
    }

    public void Dispose()
    {
        app.Dispose();
        server.Dispose();
    }

    static void Say(string verb, string thing, int number) => Console.WriteLine($"{verb} {thing} {number}");

    /// <summary>The app signs in by itself, or the learner as a visitor after a sign-out or when the server was gone just then.</summary>
    void SignIn()
    {
        app.WaitUntil(() => UserManager.Instance is { IsSignedIn: true } || app.Shows(nameof(LoginBoard)), "the sign-in");
        if (!UserManager.Instance!.IsSignedIn)
        {
            app.AcceptTerms();
            app.Tap("_thirdParties/visitor");
            app.WaitSignedIn();
        }
        LookAround();
    }

    void LookAround()
    {
        Say(Memory.Shown, "coins", Me.PickCoin);
        Say(Memory.Shown, "account", int.Parse(Me.veskId));
        SayWorth();
        foreach (var lesson in Lessons)
        {
            app.SelectLesson(0, lesson);
            SayResults(lesson);
        }
    }

    static void SayResults(int lesson)
    {
        Say(Memory.Shown, $"runs-{lesson}", Song.practiceTimes);
        Say(Memory.Shown, $"score-{lesson}", ScoreRules.Hundredths(Song.highestScore));
    }

    void Play()
    {
        var lesson = Random.Shared.GetItems(Lessons, 1)[0];
        app.LaunchLesson(0, lesson);
        Say(Memory.Coming, $"runs-{lesson}", 1);
        Say(Memory.Coming, $"score-{lesson}", 100);
        Say(Memory.Coming, "worth", MostForSongs);
        app.Play(accuracy: 0.8 + 0.2 * Random.Shared.NextDouble());
        app.Wait(nameof(ScorePanel));
        SayResults(lesson);
        app.Act(() => CanvasManager.instance.SwitchPanel(VeskPanel.TopPanel));
    }

    void Buy()
    {
        Json_ListAllProducts? catalogue = null;
        app.Act(() => new Http_ListAllProducts { userId = Me.id }.Send(reply => catalogue = reply));
        app.WaitUntil(() => catalogue != null, "the catalogue");
        var pack = catalogue!.pickCoin.products[0];
        var isBought = false;
        var extra = pack.isFirstTimeExtraAvailable == "true" ? int.Parse(pack.firstTimeExtraAmount) : 0;
        var coins = int.Parse(pack.rewardAmount) + extra;
        Say(Memory.Coming, "coins", coins);
        app.Act(() => TestTill.Buy(pack.productId, pack.name, pack.price, () => isBought = true));
        app.Tap("TestTill/Till/Pay");
        Say(Memory.Due, "coins", coins);
        Await(() => isBought, "the coins");
        Say(Memory.Shown, "coins", Me.PickCoin);
    }

    /// <summary>Orders a gift in its store, and pays the freight.</summary>
    void Exchange()
    {
        app.Open(VeskPanel.ExchangePanel);
        app.Tap(Gift);
        app.WaitUntil(() => app.TextOf("NeedBiscuitsCountText") != "0", "the gift in the cart");
        app.Tap("ExchangeBtn");
        app.Wait("okButton");
        if (app.Shows("placeholderText"))
            new Script(app, Console.Error).Run("include label", "tap addCity", "run 0.5", "tap save");
        app.Tap("okButton");
        app.Tap("zhiFuBaoButton");
        app.Tap("TestTill/Till/Pay");
        Await(() => app.Shows(nameof(ExchangeSuccessPanel)), "the gift");
        app.Act(() => App.VeskApplication.instance.canvasManager.PopPanel(VeskPanel.ExchangeSuccessPanel));
        SayWorth();
    }

    /// <summary>Biscuits, and gifts by their price. An exchange turns one into the other.</summary>
    void SayWorth()
    {
        int? worth = null;
        app.Act(() => Http_profile.Refresh(profile => new Http_ExchangeGiftRecord { userId = Me.id, succeededOnly = "true" }.Send(
            orders => worth = profile.userAssetsInfo.biscuit
                + orders.productsForGuitarCompatibility.Sum(record => record.count * record.product.price))));
        app.WaitUntil(() => worth != null, "the gifts");
        Say(Memory.Shown, "worth", worth!.Value);
    }

    /// <summary>A payment may take until there is a server again, of which a box tells.</summary>
    void Await(Func<bool> condition, string what) => app.WaitUntil(() =>
    {
        MessageBox.Instance.Hide();
        return condition();
    }, what, seconds: 60);

    void KillServers()
    {
        while (true)
        {
            Thread.Sleep(Random.Shared.Next(500, 4000));
            if (server.Process is { HasExited: false } process)
            {
                process.Kill();
                Console.WriteLine(Memory.ServerKilled);
            }
        }
    }
}
