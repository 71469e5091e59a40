/*
 * Starts the app under first-time or damaged conditions and checks that it reaches a usable
 * screen, explains itself or quits. The later tests tear a configuration or script package on
 * purpose and announce the expected error before the step that meets it.
 */
namespace Vesk.Journeys;

public sealed class StartUpTests : Journey
{
    [Fact]
    public void From_the_first_start_through_consent_to_another_region_an_update_and_out()
    {
        Do("include first-start");
        Assert.False(App.IsRunning);
    }

    [Fact]
    public void Refusing_consent_quits_and_the_next_start_asks_again()
    {
        Do("""
            start --region HK
            tap _ukulele
            tap NotToUse
            """);
        Assert.False(App.IsRunning);
        // Seeing the panel again shows that a refusal isn't stored as an answer.
        Do("start --region HK", "wait AppStartPushPanel");
    }

    [Fact]
    public void Without_a_server_the_first_start_offers_to_try_again_and_the_second_needs_no_key()
    {
        // The first start gets through once the server is back. At the second the server is down
        // from the beginning, yet LoginPanel must come within 2.2 seconds, so what the first start
        // fetched has to be kept on the device.
        Do("""
            start
            server stop
            wait "连不上服务器" 30
            server start
            tap _Button1
            wait LoginPanel
            stop
            server stop
            start
            wait LoginPanel 2.2
            """);
    }

    [Fact]
    public void An_unreadable_configuration_is_said_on_the_screen()
    {
        var damaged = Directory.CreateTempSubdirectory("vesk-").FullName;
        // Links the real content folders into a temporary one, so that the configuration alone is
        // damaged and the real content stays untouched.
        foreach (var folder in Directory.GetDirectories(App.ContentFolder))
            Directory.CreateSymbolicLink(Path.Combine(damaged, Path.GetFileName(folder)), folder);
        File.WriteAllText(Path.Combine(damaged, "Config.json"), "{ torn");
        // The block ends the driver before its content folder is deleted. Region TW accounts for
        // the traditional characters of the message.
        using (var app = new Driver { ContentFolder = damaged })
        {
            app.Expect("The configuration can't be read");
            app.Start(new StartOptions { Region = "TW" });
            app.Wait("\"無法讀取 Config.json\"");
        }
        // Deleting recursively removes the links themselves, not the folders they point to.
        Directory.Delete(damaged, recursive: true);
    }

    [Fact]
    public void A_damaged_downloaded_script_package_gives_way_to_the_shipped_one()
    {
        Do("start", "wait LoginPanel", "expect \"script package is damaged\"");
        var entered = false;
        App.Act(() =>
        {
            // Tears the package while the app runs and enters the scripts again. The callback and
            // the consent panel together show that a working package was loaded in its place.
            AtomicFile.Write($"{UConfig.BundlesFolder}/bin/{UConfig.LuaScriptFileName}", "torn");
            LuaUtils.EnterLua(() => entered = true);
        });
        App.Wait("AppStartPushPanel");
        Assert.True(entered);
    }

    [Fact]
    public void A_script_changed_in_the_store_is_all_that_is_downloaded_and_then_runs()
    {
        App.Publish("scripts/AppStart.lua", "StoredSettings.SetString('ran', 'new')");
        Do("start", "tap _guitar");
        App.WaitUntil(() => StoredSettings.GetString("ran") == "new", "the new start script");
        // Exactly two files may have been fetched, the list and the script package; any further
        // download would make the sequences differ.
        Assert.Equal(
            [UConfig.FileList, UConfig.LuaScriptFileName],
            Directory.GetFiles(UConfig.BundlesFolder, "*", SearchOption.AllDirectories).Select(Path.GetFileName).Order());

        // Once it is found damaged, the next start fetches it again.
        var package = $"{UConfig.BundlesFolder}/bin/{UConfig.LuaScriptFileName}";
        File.WriteAllText(package, "torn");
        Do("expect \"script package is damaged\"", "stop", "start", "run 5", "stop", "start", "run 5");
        Assert.NotEqual("torn", File.ReadAllText(package));
    }
}
