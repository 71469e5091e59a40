using Vesk.Songs;

try
{
    return args switch
    {
        ["build", .. var rest] => BuildCommand.Run(Workspace.Locate(), rest),
        ["check", .. var names] => CheckCommand.Run(Workspace.Locate(), names),
        ["show", not "" and var file] => ShowCommand.Run(file, Console.Out),
        ["videos", .. var names] => BuildCommand.Videos(Workspace.Locate(), names),
        ["sheet", var file, .. var names] => SheetCommand.Run(Workspace.Locate(), file, names),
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
        usage: Songs build [--first | SONG...]   makes sounds, songs and videos, or only what the first courses need
               Songs build --packed              makes only what is packed with the app: sounds and chord tables
               Songs build --lessons             makes all but that
               Songs check [SONG...]             proves score, lyric, track and playability of every song, the clips and the lessons
               Songs check slide-guitar          finds what a video plays, but no song would count
               Songs check guitar                finds lessons that need what nobody has taught; or ukulele, keyboard
               Songs show FILE.xml               prints a score as the app reads it
               Songs videos [VIDEO...]           makes only videos, named like pluck-guitar
               Songs sheet FILE.png [VIDEO...]   draws some frames of each video
        """);
    return 2;
}
