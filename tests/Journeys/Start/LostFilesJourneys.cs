/*
 * Removes or damages files of the server, the device or the app while they are stopped, then
 * checks who the learner is after the next start. Where enough is left, the id noted before the
 * loss must come back; where the server has lost everything, a new visitor sign-in must still
 * work.
 */
using System.Security.Cryptography;
using Vesk.App.Account;
using Vesk.App.Api;

namespace Vesk.Journeys;

/// <summary>A learner whose files were lost between two starts.</summary>
public sealed class LostFilesJourneys : Journey
{
    string ServerData => App.Server.DataFolder;

    string DeviceFolder => Path.Combine(ServerData, "..", "device");

    [Fact]
    public void New_keys_of_the_server_cost_nobody_anything()
    {
        // The same lesson is opened before and after the change of keys, so both the session and
        // the lesson's files have to survive it.
        Do("sign-in", "include learner", "include tour-done", "advance 0 1", "lesson 0 1", "wait PracticePanel", "run 8");
        var learner = App.WaitSignedIn().id;
        Do("stop", "server stop");
        ReplaceKeys();

        Do("server start", "start");
        Assert.Equal(learner, App.WaitSignedIn().id);
        App.LaunchLesson(0, 1);
        App.PlayAlong();
    }

    [Fact]
    public void Without_its_data_the_server_takes_everybody_in_anew()
    {
        Do("sign-in", "stop", "server stop");
        // Takes the database, the keys and all else in the folder, so the token kept by the app
        // means nothing to the new server.
        Directory.Delete(ServerData, recursive: true);

        Do("server start", "start", "wait \"登录状态已失效\"", "tap \"知道了\"");
        App.AcceptTerms();
        Do("tap _thirdParties/visitor");
        App.WaitSignedIn();
    }

    [Fact]
    public void A_visitor_whose_device_has_forgotten_them_keeps_the_account()
    {
        Do("sign-in");
        var visitor = App.WaitSignedIn().id;
        Do("stop");
        // Damages the device's files and the one in the server's folder together, so none of them
        // can stand in for another.
        foreach (var copy in Directory.GetFiles(DeviceFolder, "device.bin*").Append(Path.Combine(ServerData, "device.bin")))
            File.WriteAllText(copy, "damaged");

        Do("start");
        App.WaitSignedIn();
        Do("run 1");
        // Signing out forces a new visitor sign-in; the automatic one alone wouldn't show that the
        // visitor is recognised.
        App.Act(UserManager.Instance!.LogOutReset);
        App.AcceptTerms();
        Do("tap _thirdParties/visitor");

        Assert.Equal(visitor, App.WaitSignedIn().id);
    }

    [Fact]
    public void The_servers_folder_alone_leads_a_visitor_back_to_the_account()
    {
        Do("sign-in");
        var visitor = App.WaitSignedIn().id;
        Do("stop");
        Directory.Delete(DeviceFolder, recursive: true);
        Directory.Delete(Path.Combine(ServerData, "..", "app"), recursive: true);

        Do("board", "tap _thirdParties/visitor");

        Assert.Equal(visitor, App.WaitSignedIn().id);
    }

    /// <summary>
    /// Call it with the server stopped. Both RSA entries come from one new pair and so fit each
    /// other; other entries of keys.json are kept.
    /// </summary>
    void ReplaceKeys()
    {
        var path = Path.Combine(ServerData, "keys.json");
        var keys = JsonTree.Parse(File.ReadAllText(path));
        using var rsa = RSA.Create(2048);
        keys["PublicKey"] = rsa.ToXmlString(false);
        keys["PrivateKey"] = rsa.ToXmlString(true);
        keys["FileKey"] = new string('k', 64);
        File.WriteAllText(path, keys.ToString());
    }
}
