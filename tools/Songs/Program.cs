using Vesk.Songs;

try
{
    return args switch
    {
        ["show", var file] => ShowCommand.Run(file, Console.Out),
        _ => Usage(),
    };
}
catch (ContentException error)
{
    Console.Error.WriteLine(error.Message);
    return 1;
}

static int Usage()
{
    Console.Error.WriteLine("usage: Songs show FILE.xml");
    return 2;
}
