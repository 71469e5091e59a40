/*
 * Runs the content build on the checkout's folders or on two given ones, prints what was found,
 * and exits with 2 for wrong arguments, 1 for mistakes in the content and otherwise 0.
 */
using System.Diagnostics;
using Vesk.Pack;

var options = PackOptions.OfCheckout();
if (args is [var content, var output])
{
    options = options with { Content = Path.GetFullPath(content), Output = Path.GetFullPath(output) };
}
else if (args.Length > 0)
{
    Console.Error.WriteLine("Usage: Pack [CONTENT_FOLDER OUTPUT_FOLDER]");
    return 2;
}

var watch = Stopwatch.StartNew();
var result = ContentPacker.Pack(options);
const int WarningsShown = 5;
// Errors are printed in full and after the warnings; the summary counts the hidden warnings too.
foreach (var line in result.Warnings.Take(WarningsShown).Concat(result.Errors))
    Console.Error.WriteLine(line);
Console.WriteLine($"Packed {result.Files} files, {result.Written} of them anew, in {watch.Elapsed.TotalSeconds:0.00} s: "
    + $"{result.Errors.Count} errors, {result.Warnings.Count} warnings.");
return result.Errors.Count > 0 ? 1 : 0;
