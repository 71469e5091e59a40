/*
 * Tests the stack of panels in the full app, together with the message box, the loading splash and
 * the services that Lua scripts call. The constructor puts a recording script behind TestLuaPanel
 * and switches to it, so each test begins with that panel open and "Open1 " in the Lua global
 * trace. Tests act either from C# through App.Act or from Lua through the helper below, then
 * compare the trace with the expected order of hooks. Panels and scripts share one Lua
 * environment, so globals set in one call are there in the next.
 */
using Vesk.App.Api;
using static Vesk.App.Framework.MessageBoxPanel;

namespace Vesk.Journeys;

/// <summary>The running app with a script of the test's own behind the developers' panel.</summary>
public sealed class PanelStackTests : Journey
{
    const string Recorder = """
        TestLuaPanel, trace, made = {}, '', 0
        function TestLuaPanel.new()
          made = made + 1
          local script = { number = made }
          for _, hook in ipairs { 'Open', 'Frozen', 'Resume', 'Close' } do
            script['On' .. hook] = function(self)
              trace = trace .. hook .. self.number .. ' '
              if fails == hook then error('broken ' .. hook) end
            end
          end
          return script
        end
        function OnEscapeKeyDown() trace = trace .. 'Escape ' end
        """;

    readonly CanvasManager canvas;

    public PanelStackTests()
    {
        // The order matters: the manager is taken once the app has started, and the script is
        // handed over before the switch that opens its panel.
        Do("start", "wait _guitar");
        canvas = CanvasManager.instance;
        var script = new JsonTree { ["fileName"] = "testluapanel", ["content"] = Recorder };
        LuaUtils.SetScripts(new JsonTree { ["scripts"] = JsonTree.NewArray(script) });
        App.Act(() => canvas.SwitchPanel(VeskPanel.TestLuaPanel));
    }

    /// <summary>
    /// Runs a script on the current stage and then lets the app go on for 0.05 seconds, so that
    /// what the script set off can happen. The returned values are read before that run. Trim
    /// removes the space that ends the trace.
    /// </summary>
    string Lua(string source)
    {
        App.Stage.MakeCurrent();
        var results = LuaUtils.GetLuaEnv().DoString(source);
        App.Run(0.05);
        return string.Join(' ', results).Trim();
    }

    [Fact]
    public void A_push_freezes_a_pop_resumes_and_a_switch_closes_all_without_resuming()
    {
        // Two of these calls leave no entry: the switch to the panel that is already open, and the
        // pop of a panel that is not on top. The first push gives Frozen1 Open2, its pop Close2
        // Resume1, the second push Frozen1 Open3.
        Lua("""
            local app = LuaInterfaces.GetInstance()
            app:switchPanel('TestLuaPanel')
            app:pushPanel('TestLuaPanel')
            app:popPanel('LoginPanel')
            app:popPanel('TestLuaPanel')
            app:pushPanel('TestLuaPanel')
            """);
        App.Act(() => canvas.SwitchPanel(VeskPanel.LoginPanel));

        Assert.Equal("Open1 Frozen1 Open2 Close2 Resume1 Frozen1 Open3 Close3 Close1", Lua("return trace"));
        Assert.Equal(1, canvas.GetPanelCount());
        Assert.Equal(1, canvas.mainViews.ChildCount);
        Assert.Equal(VeskPanel.TestLuaPanel, canvas.lastSwitchPanel);
        // Only the recorder's scripts carry a number, so 1 means that none of the closed ones is
        // still held in the table.
        Assert.Equal("1", Lua("local n = 1; for _, s in pairs(__LuaPanels) do if s.number then n = 0 end end; return n"));
    }

    [Fact]
    public void The_route_history_holds_the_last_ten()
    {
        // The login and test panels are in the history already, so eight pushes fill it to ten.
        // One more drops the oldest, which is the login panel.
        Lua("for _ = 1, 8 do CanvasManager.instance:PushPanel(VeskPanel.TestLuaPanel) end");
        Assert.True(canvas.RouteHistoryContanins(VeskPanel.LoginPanel));
        Lua("CanvasManager.instance:PushPanel(56)");
        Assert.False(canvas.RouteHistoryContanins(VeskPanel.LoginPanel));
    }

    [Fact]
    public void A_script_that_fails_while_closing_is_reported_and_its_panel_goes()
    {
        // The failure is switched on after the push, so it strikes the second panel's Close. The
        // panel beneath must still be resumed, as the end of the trace shows.
        Lua("CanvasManager.instance:PushPanel('TestLuaPanel'); fails = 'Close'");
        var failure = Assert.Throws<DriveException>(() => App.Act(() => canvas.PopPanel(VeskPanel.TestLuaPanel)));

        Assert.Contains("TestLuaPanel.lua:8: broken Close", failure.Message);
        Assert.EndsWith("Close2 Resume1", Lua("return trace"));
        // The helper calls Lua outside App.Act, so the script's own exception arrives here and not
        // a DriveException.
        var misspelt = Assert.Throws<ScriptException>(() => Lua("CanvasManager.instance:PushPanel('topPanel')"));
        Assert.Contains("no panel \"topPanel\"", misspelt.Message);
    }

    [Fact]
    public void A_panel_without_template_is_skipped_and_only_a_tap_is_answered()
    {
        App.Act(() => canvas.SwitchPanel(VeskPanel.TestPanel));
        Assert.False(MessageBox.Instance.IsShow);

        // The same missing panel is asked for again, this time from a click, and now a box has to
        // answer. The trace stays at "Open1", so the panel beneath was neither frozen nor closed
        // by either attempt.
        Lua("""
            CanvasManager.instance:returnTopPanel().Node:Require(Button, 'Entry').OnClick:Add(function()
              LuaInterfaces.GetInstance():pushPanel('TestPanel')
            end)
            """);
        Do("tap Entry", "wait \"还没有开放\"", "tap _Button1");
        Assert.Equal("Open1", Lua("return trace"));
    }

    [Fact]
    public void An_error_over_the_quit_box_does_not_quit_and_an_action_can_open_the_next_box()
    {
        Do("key Escape", "see \"要退出\"");
        // The error takes over the box that asked about quitting. The Escape that follows must
        // close it without carrying out the earlier question's answer.
        App.Act(() => MessageBox.Instance.Show(true).Set("failed", "ok", Style.Blue).SetErrorCode("026005"));
        Do("wait \"Code：026005\"", "gone _Button0", "run 0.4", "key Escape", "gone MessageBox");

        // The second box is opened from inside the first one's button action, so the closing of
        // the first must not take it away.
        App.Act(() => MessageBox.Instance.Show(false).Set("first", "no", "yes", Style.Yellow)
            .SetLeftButtonAction(() => MessageBox.Instance.Show(false).Set("second", "ok", Style.Yellow)));
        Do("tap \"no\"", "wait \"second\"");
        // Two Escapes were pressed but one is recorded: the one pressed while a box was showing
        // did not reach the script.
        Assert.Equal("Open1 Escape", Lua("return trace"));
    }

    [Fact]
    public void A_delayed_splash_blocks_at_once_shows_later_and_stays_for_its_last_key()
    {
        // Two keys hold the splash. After 0.4 seconds it is still in PreOpen, yet a tap already
        // fails. Releasing "a" leaves "b" holding it, so the mask shows 0.2 seconds later, and
        // releasing "b" frees the button.
        App.Act(() => canvas.SetLoadingSplash(true, "a", true));
        App.Act(() => canvas.SetLoadingSplash(true, "b", false));
        App.Run(0.4);
        Assert.Equal(LoadingSplash.State.PreOpen, canvas.loadingSplash.state);
        Assert.Throws<DriveException>(() => App.Tap("Entry", 0.01));

        App.Act(() => canvas.SetLoadingSplash(false, "a"));
        App.Run(0.2);
        Assert.True(App.Shows("_BlueMask"));
        App.Act(() => canvas.SetLoadingSplash(false, "b"));
        App.Tap("Entry", 0.1);
    }

    [Fact]
    public void A_click_still_counts_when_a_request_begins_while_the_button_is_down()
    {
        var entry = App.Wait("Entry").Require<Button>();
        var clicks = 0;
        entry.OnClick.Add(() => clicks++);
        var middle = App.Stage.Screen.ToPixels(entry.Node.WorldRect.Center);

        // Press and release are sent to the input directly, because the splash has to begin
        // between them, which a single driver tap leaves no room for.
        App.Act(() => Input.Current.Press(Input.Mouse, middle));
        App.Act(() => canvas.SetLoadingSplash(true, "a", true));
        App.Run(0.05);
        App.Act(() => Input.Current.Release(Input.Mouse, middle));
        Assert.Equal(1, clicks);

        // The splash was not lost to the click: it is under way once the button is up.
        App.Run(0.05);
        Assert.Equal(LoadingSplash.State.PreOpen, canvas.loadingSplash.state);
    }

    [Fact]
    public void Listeners_and_touch_rectangles_call_their_functions()
    {
        // The trace is emptied first, so "Open1" is missing below. The function added by
        // AddListener must leave no entry once SafeAddListener has been called.
        Lua("""
            trace = ''
            local listener = CanvasManager.instance:returnTopPanel().Node:Search('Entry'):GetOrAdd(LuaEventListener)
            listener:Set('name', 'entry')
            listener.onPointerDown:AddListener(function() trace = trace .. 'dropped ' end)
            listener.onPointerDown:SafeAddListener(function(event, node)
              trace = trace .. node:Get(LuaEventListener):Get('name') .. event.Position.X .. ' '
            end)
            local touches = AndroidEventManager.GetInstance()
            touches:RegisterEventOne('ButtonOne', {100, 180}, 200, 50, function(at) trace = trace .. 'tap' .. at.Y .. ' ' end)
            touches:RegisterEventOne('SlideOne', {800, 800}, 400, 100, function() trace = trace .. 'slide ' end)
            """);
        Do("tap 150,200", "drag 700,850 1300,850 0.5", "drag 700,850 1300,850 0.5");
        // The tap at 150,200 reaches both the button and the rectangle. The rectangle's function
        // gets y counted from the bottom, 1080 - 200 = 880. Two drags give two entries, so a
        // registered function outlives its first call.
        Assert.Equal("entry150 tap880 slide slide", Lua("return trace"));
    }

    [Fact]
    public void A_script_gets_the_id_of_its_game_log_and_shares_a_screenshot()
    {
        Lua("""
            local app = LuaInterfaces.GetInstance()
            app:SendGameLog(true, 'lesson', '', '', function(id) logId = id end)
            app:ScreenShot(300, 200, 0, 0)
            app:ShareImage('WeChat')
            """);
        Do("tap ShareWindow/Letterbox/Post", "gone ShareWindow");
        // The id comes through a callback. If that was never called, the "-" does not match the
        // pattern.
        Assert.Matches("^[0-9a-z]+$", Lua("return logId or '-'"));
        var shared = Texture.Decode(File.ReadAllBytes(Assert.Single(Directory.GetFiles(ShareSdk.FolderOf(PlatformType.WeChat)))));
        Assert.Equal((300, 200), (shared!.Width, shared.Height));
    }

    [Fact]
    public void The_chord_library_is_cached_and_a_torn_cache_is_fetched_again()
    {
        App.Run(0.5);
        // A copy, to be compared with what the app holds after its restart.
        var shapes = new Dictionary<string, string>(ResourceManager.Instance.fingerKinds_Ukulele);
        var files = Directory.GetFiles(UConfig.DataFolder, "*ChordStringFret_*.json").Order().ToArray();
        Assert.Equal(4, files.Length);
        Assert.NotEmpty(shapes);
        // A valid cache with a made-up entry shows whether the file is really read, as no server
        // would send "cached". The ukulele's file is cut off in the middle of its JSON and must be
        // replaced by a fresh answer.
        File.WriteAllText(files.Single(file => file.EndsWith("GChordStringFret_Finger.json")), """[{"stringFret":"cached"}]""");
        File.WriteAllText(files.Single(file => file.EndsWith("UChordStringFret_Finger.json")), "[{");

        Do("start", "wait _guitar", "run 0.5");
        Assert.Equal(["cached"], ResourceManager.Instance.fingerKinds_Guitar.Keys);
        Assert.Equal(shapes, ResourceManager.Instance.fingerKinds_Ukulele);
    }
}
