namespace Vesk.Songs;

/// <summary>Makes the app's sounds below build/media, from the cache where it can.</summary>
public sealed class SoundBuilder(Workspace workspace, Synth synth)
{
    const string Folder = "content/sounds";

    readonly SongSources sources = new(workspace);

    public List<Action> Jobs()
    {
        var folder = new DirectoryInfo(Path.Combine(workspace.Root, Folder));
        var written = folder.Exists ? folder.GetFiles("*.sound") : [];
        return
        [
            .. written.OrderByDescending(file => file.Length).Select(file => (Action)(() => BuildWritten(file.Name))),
            .. InstrumentSounds.All(sources).Select(sound => (Action)(() => Build(sound.File, sound.Score))),
        ];
    }

    /// <summary>Effects are kept plain, so that they need no decoding at the moment of a tap.</summary>
    void BuildWritten(string name)
    {
        var file = $"{Folder}/{name}";
        var text = workspace.Read(file);
        var score = SoundReader.Read(text, file, sources);
        var rendered = Path.ChangeExtension(name, score.LoopTicks > 0 ? "mp3" : "wav");
        Build($"sounds/{rendered}", score);
        if (SoundReader.IsForLearnersStrings(text, file))
            Build($"content/ukulele/sounds.archive/{rendered}", SoundReader.Read(text, file, sources, StringInstrument.Ukulele));
    }

    void Build(string file, SoundScore score)
    {
        var sound = workspace.Cache.Sound("sounds", Path.GetExtension(file), [Json.Text(score)],
            () => new SoundRenderer(synth).Render(score));
        Output.Write(Path.Combine(workspace.Media, file), File.ReadAllBytes(sound));
    }
}
