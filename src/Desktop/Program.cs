using Vesk.Desktop;

if (Options.Parse(args) is not { } options)
{
    Console.Error.WriteLine(Options.Usage);
    return 2;
}

try
{
    DesktopApp.Run(options);
    return 0;
}
catch (WindowException failure)
{
    Console.Error.WriteLine(failure.Message);
    return 1;
}
catch (FileNotFoundException failure)
{
    Console.Error.WriteLine($"{failure.Message} {failure.FileName} is missing; ./run makes it.");
    return 1;
}
