/*
 * Writes a small content folder to a temporary directory, packs it, loads the panel's template
 * from the resulting archive and times how long instantiating it takes. Everything up to the
 * loaded template happens once and outside the clock.
 */
using System.Diagnostics;
using Vesk.Pack;
using Vesk.Scene;

namespace Vesk.Benchmarks;

/// <summary>How long a panel of 300 objects takes to appear from its packed template.</summary>
public sealed class TemplateBenchmark : IBenchmark
{
    /// <summary>
    /// Each row is five nodes (the row, picture, title, score and number), so 60 rows make the 300
    /// objects, besides the root that holds them. Rows lie 100 apart and are 96 high.
    /// </summary>
    const string Panel = """
        <node>
          <repeat count="60">
            <node name="Row$i" at="0,${i * 100}" size="900,96" image="plate" button="">
              <node name="Picture" box="8,8,80,80" image="plate" color="#0B63E5"/>
              <node name="Title" box="100,8,500,48" text="第 $i 课" fontSize="32"/>
              <node name="Score" box="700,8,180,80" fill="#F3C641" radius="20" mask="">
                <node name="Number" text="=100"/>
              </node>
            </node>
          </repeat>
        </node>
        """;

    const string Plate = """
        <svg xmlns="http://www.w3.org/2000/svg" width="96" height="96" data-slice="32,32,32,32">
          <rect width="96" height="96" rx="30" fill="#fff"/>
        </svg>
        """;

    public string Group => "scene";

    public void Run(Report report)
    {
        var folder = Directory.CreateTempSubdirectory("vesk-benchmark");
        try
        {
            using var stage = new Stage();
            var template = PackAndLoad(folder.FullName);
            // One panel is made and thrown away first, so that the costs of the first use don't
            // enter the median.
            template.Instantiate(stage.Root).Destroy();
            report.AtMost("scene.instantiate-300.ms", Report.MedianOfFive(() => Time(template, stage)), 8);
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }

    static Template PackAndLoad(string folder)
    {
        var options =
            new PackOptions(Path.Combine(folder, "content"), Path.Combine(folder, "packed"), Path.Combine(folder, "media"));
        // The path serves twice: with .xml added it names the panel's file, and as a folder beside
        // that file it holds the panel's picture.
        var pictures = Directory.CreateDirectory(Path.Combine(options.Content, "base", "Panel")).FullName;
        File.WriteAllText(pictures + ".xml", Panel);
        File.WriteAllText(Path.Combine(pictures, "plate.svg"), Plate);
        // The look files come from the checkout, since the temporary folder has none of its own.
        Directory.CreateDirectory(Path.Combine(options.Content, "look"));
        foreach (var file in Directory.GetFiles(Path.Combine(PackOptions.OfCheckout().Content, "look")))
            File.Copy(file, Path.Combine(options.Content, "look", Path.GetFileName(file)));
        if (ContentPacker.Pack(options).Errors is [var error, ..])
            throw new InvalidDataException(error);

        // The library's lookup has to return the very archive that is being constructed. The
        // lambda captures the variable, not its value, so it finds the archive once the assignment
        // below is done; during the constructor it would still yield null.
        Archive? archive = null;
        var bytes = File.ReadAllBytes(Path.Combine(options.Output, "android", "base", "panel"));
        archive = new Archive("base/panel", bytes, new AssetLibrary(_ => archive));
        return archive.Load<Template>("Panel")!;
    }

    static double Time(Template template, Stage stage)
    {
        var watch = Stopwatch.StartNew();
        var panel = template.Instantiate(stage.Root);
        watch.Stop();
        // Destroyed after the clock stops, so removal isn't timed and each run starts with a stage
        // free of earlier panels.
        panel.Destroy();
        return watch.Elapsed.TotalMilliseconds;
    }
}
