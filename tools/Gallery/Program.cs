using Vesk.Desktop;

namespace Vesk.Gallery;

/// <summary>Shows the scenes in a window, or saves one as a picture.</summary>
static class Program
{
    const string Usage = """
        Usage: Gallery [NAME]                      opens the window; NAME is a scene or any packed template
               Gallery NAME FILE.png [SECONDS]     saves it as it looks after a second or so long, without window
               Gallery --list
        """;

    static int Main(string[] args)
    {
        var exhibits = new Exhibits();
        var seconds = 1.0;
        if (args is ["--list"])
        {
            Console.WriteLine(string.Join('\n', exhibits.Scenes));
            return 0;
        }
        if (args is [['-', ..], ..] or { Length: > 3 } || (args is [_, _, var time] && !double.TryParse(time, out seconds)))
        {
            Console.Error.WriteLine(Usage);
            return 2;
        }

        foreach (var mistake in exhibits.Pack())
            Console.Error.WriteLine(mistake);
        var data = Directory.CreateTempSubdirectory("vesk-gallery-");
        try
        {
            using var stage = exhibits.OpenStage(data.FullName);
            if (args is [var name, var file, ..])
                SavePicture(stage, exhibits, name, file, seconds);
            else
                OpenWindow(stage, exhibits, args.FirstOrDefault() ?? exhibits.Scenes[0]);
            return 0;
        }
        catch (Exception failure) when (failure is WindowException or KeyNotFoundException or IOException)
        {
            Console.Error.WriteLine(failure.Message);
            return 1;
        }
        finally
        {
            data.Delete(recursive: true);
        }
    }

    static void SavePicture(Stage stage, Exhibits exhibits, string name, string file, double seconds)
    {
        var renderer = stage.Shared<Renderer>();
        renderer.Background = Color.Rgb(0xFFF3DC);
        exhibits.Show(name, stage.Root);
        stage.Run(seconds);
        File.WriteAllBytes(file, renderer.Capture().ToPng());
    }

    static void OpenWindow(Stage stage, Exhibits exhibits, string first)
    {
        using var window = new SceneWindow(stage, "Gallery");
        var shelf = exhibits.Find("base/shelf")!.Instantiate(stage.Root).Require<Shelf>();
        if (shelf.Choices.Find(first)?.Get<Toggle>() is { } choice)
            choice.IsOn = true;
        else
            shelf.Show(first);
        window.Run();
    }
}
