using Vesk.Drive;
using Vesk.Pack;

if (args is not [var name])
{
    Console.Error.WriteLine("usage: Drive SCRIPT    (a file, a name in tools/Drive/scripts, or - for the standard input)");
    return 2;
}

// What has a mistake is left out of the content, so the script can still show the rest; the run fails all the same.
var options = PackOptions.OfCheckout();
var mistakes = ContentPacker.Pack(options).Errors;
foreach (var mistake in mistakes)
    Console.Error.WriteLine(mistake);

using var driver = new Driver { FailurePicture = Path.Combine(options.Output, "..", "drive", "failure.png") };
try
{
    var script = new Script(driver, Console.Out);
    if (name == "-")
        script.Run(Console.In.ReadToEnd());
    else
        script.RunFile(name);
    driver.Stop();
    return mistakes.Count > 0 ? 1 : 0;
}
catch (DriveException failure)
{
    Console.Error.WriteLine(failure.Message);
    return 1;
}
finally
{
    foreach (var warning in driver.Warnings)
        Console.Error.WriteLine($"warning: {warning}");
}
