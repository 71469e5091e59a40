using Vesk.Songs;

try
{
    return args switch
    {
        ["build", .. var rest] => BuildCommand.Run(Workspace.Locate(), rest),
        ["check", .. var names] => CheckCommand.Run(Workspace.Locate(), names),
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
    Console.Error.WriteLine("""
        usage: Songs build [--first | SONG...]   makes the songs that the worlds name, or only those of the first courses
               Songs check [SONG...]             proves score, lyric, track and playability of every song
               Songs show FILE.xml               prints a score as the app reads it
        """);
    return 2;
}
