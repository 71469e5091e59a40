using Vesk.App.Framework;
using Vesk.App.Api;
using Vesk.Scene;

namespace Vesk.App.Tests.Framework;

public sealed class ScriptBindingTests : BareRun
{
    readonly Node node;

    public ScriptBindingTests()
    {
        node = Stage.Root.AddChild("Board");
        node.AddChild("Row").AddChild("Cell");
        LuaUtils.GetLuaEnv().Global["node"] = LuaUtils.GetLuaEnv().ToLua(node);
    }

    static string Run(string source) => string.Join(' ', LuaUtils.GetLuaEnv().DoString(source, "trial.lua"));

    [Theory]
    [InlineData("return node:Find('Row/Cell').name, node:Search('Cell').Parent == node.Children[1], node:Find('x')",
        "Cell true nil")]
    [InlineData("node.Scale = {2, 3}; node.X = 1.5; return (node.Scale * 2 + Vector2(1, 1)).y, node.AnchoredPosition.X", "7 1.5")]
    [InlineData("return nil == node, node == nil, 1 == node", "false false false")]
    [InlineData("GlobalData.CurrentInstrument = 20; return GlobalData.CurrentInstrument == Instrument.Ukulele", "true")]
    [InlineData("GlobalData.CurrentInstrument = Instrument.Guitar; return GlobalData.installedModules[1]", "guitar")]
    [InlineData("local ok, c = ColorUtility.TryParseHtmlString('#FF8800'); return ok, ColorUtility.ToHtmlStringRGB(c)",
        "true FF8800")]
    [InlineData("node:ActiveOnly('Other'); local shown = node.Children[1].Active; node:ActiveOnly(0); return shown", "false")]
    [InlineData("return node:Add(TestLuaPanel) == node:Get(Classes.TestLuaPanel), node:Get(CanvasManager)", "true nil")]
    [InlineData("return Json.Encode(Json.Decode('{\"a\":[1,2.5,{\"b\":\"é\"}]}'))", "{\"a\":[1,2.5,{\"b\":\"é\"}]}")]
    [InlineData("StoredSettings.SetInt('n', 3); return StoredSettings.GetInt('n'), StoredSettings.GetString('none')", "3 ")]
    [InlineData("return #MusicNameTools.GetSplitStrArray('a__b', '_')", "3")]
    [InlineData("DataFiles.WriteText('a/b.txt', 'x'); return DataFiles.ReadText('a/b.txt'), DataFiles.List('a')[1]", "x b.txt")]
    [InlineData("DataFiles.WriteText('c', 'x'); return IOTools.MD5Bytes(DataFiles.ReadBytes('c')), IOTools.Combine('a/', '/b')",
        "9dd4e461268c8034f5c8564e155c67a6 a/b")]
    [InlineData("return io, os, debug, dofile, loadfile, AtomicFile, Stage, getmetatable(node)",
        "nil nil nil nil nil nil nil false")]
    public void Scripts_work_with_the_apps_objects(string source, string expected) =>
        Assert.Equal(expected, Run(source), ignoreCase: true);

    [Theory]
    [InlineData("\nlocal x = nil; x.y = 1", "trial.lua:2")]
    [InlineData("\n\nlocal = 3", "trial.lua:3")]
    [InlineData("\nnode:Serch('x')", "trial.lua:2: Node has no member 'Serch'")]
    [InlineData("node.Search('x')", "trial.lua:1: Node.Search does not take (\"x\")")]
    [InlineData("GlobalData.CurrentInstrument = 'Banjo'", "\"Banjo\" is no Instrument")]
    [InlineData("return node:GetType()", "no member 'GetType'")]
    [InlineData("return node.Stage", "no member 'Stage'")]
    [InlineData("node:Send('OnDestroy')", "no member 'Send'")]
    [InlineData("DataFiles.ReadText('../settings.json')", "outside")]
    [InlineData("Web.Get('file:///etc/passwd')", "is no web address")]
    [InlineData("require('/etc/passwd')", "module '/etc/passwd' not found")]
    [InlineData("local t = {}; t.t = t; Json.Encode(t)", "too deeply")]
    public void Faults_and_forbidden_things_end_as_errors_and_the_scripts_go_on(string source, string expected)
    {
        Assert.Contains(expected, Assert.Throws<ScriptException>(() => Run(source)).Message);
        Assert.Equal("2", Run("return 1 + 1"));
    }

    [Fact]
    public void A_coroutine_waits_for_time_tweens_and_conditions_and_reports_its_failure()
    {
        Run("""
            steps = ''
            node:StartCoroutine(function()
              coroutine.yield(0.5)
              node:StartCoroutine(function() steps = steps .. 'a' end)
              coroutine.yield(node:TweenX(100, 0.5):OnComplete(function() steps = steps .. 'b' end))
              coroutine.yield(function() return go end)
              error('late')
            end)
            """);
        Stage.Run(0.6);
        Assert.Equal("a", Run("return steps"));
        Stage.Run(1);
        Assert.Equal("ab", Run("return steps"));
        Assert.Equal(100, node.X);
        Assert.Empty(Failures);
        Run("go = 1");
        Stage.Run(0.1);
        Assert.Contains("trial.lua:7: late", Assert.Single(Failures).Message);
    }

    [Fact]
    public void Modules_are_found_by_their_last_name_and_errors_name_their_file()
    {
        LuaUtils.SetScripts(JsonTree.Parse("""
            {"scripts": [{"fileName": "judge", "content": "return 1"}, {"fileName": "judge", "content": "return 2"},
                         {"fileName": "broken", "content": "\nerror('no')"}, {"fileName": "typo", "content": "\n\nend"},
                         {"fileName": "count", "content": "runs = (runs or 0) + 1"}]}
            """));
        Assert.Equal("2 2", Run("return require('a.b/Judge'), (require('judge'))"));
        Assert.Equal("1", Run("require 'Count'; require 'count'; return runs"));
        Assert.Contains("Broken.lua:2: no", Assert.Throws<ScriptException>(() => Run("require 'Broken'")).Message);
        Assert.Contains("Typo.lua:3", Assert.Throws<ScriptException>(() => Run("require 'Typo'")).Message);
        Assert.Empty(LuaUtils.GetLuaEnv().DoFile("Absent"));
    }
}
