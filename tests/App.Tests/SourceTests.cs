using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;

namespace Vesk.App.Tests;

/// <summary>Keeps what neither the compiler nor its analysers see.</summary>
public partial class SourceTests
{
    static string Root([CallerFilePath] string here = "") => Path.GetFullPath("../../..", here);

    [Fact]
    public void What_every_screen_stands_on_opens_only_the_screens_in_which_its_calls_end()
    {
        var app = Path.Combine(Root(), "src/App");
        var ground = new[] { "Api", "Device", "Framework" }
            .SelectMany(folder => Directory.GetFiles(Path.Combine(app, folder), "*.cs", SearchOption.AllDirectories))
            .Append(Path.Combine(app, "GlobalUsings.cs"));

        Assert.Equal(
            ["AndroidAgent.cs", "CanvasManager.Routes.cs", "LuaInterfaces.cs", "PlatformCommunication.cs", "TallyoSender.cs"],
            ground.Where(file => OpenedScreen().IsMatch(File.ReadAllText(file))).Select(Path.GetFileName).Order());
    }

    [GeneratedRegex(@"^(global )?using Vesk\.App\.(?!Account|Api|Device|Framework)", RegexOptions.Multiline)]
    private static partial Regex OpenedScreen();
}
