using System.Collections;

namespace Vesk.App.Framework;

/// <summary>Keeps the chord libraries, and loads the pictures that depend on the instrument or come from the network.</summary>
public sealed class ResourceManager : VeskElement
{
    /// <summary>The level splash that was loaded last; the screen that shows it clears this and the flag.</summary>
    public Template? levelSplashGO;
    public bool isLevelImageLoaded;

    readonly ChordLibrary guitar = new(Instrument.Guitar);
    readonly ChordLibrary ukulele = new(Instrument.Ukulele);

    public enum Origin { Server = 0, Local = 1 }

    /// <summary>Null until start-up has created the application root.</summary>
    public static ResourceManager Instance => Stage.Current.Live<ResourceManager>()!;

    /// <summary>Leads from a pattern of strings and frets to that of strings and fingers.</summary>
    public Dictionary<string, string> fingerKinds_Guitar => guitar.Fingers;
    public Dictionary<string, string> fingerKinds_Ukulele => ukulele.Fingers;
    public Dictionary<string, string> stringFret_ChordName_Guitar => guitar.Names;
    public Dictionary<string, string> stringFret_ChordName_Ukulele => ukulele.Names;
    public Dictionary<string, string> chordNameReplace_Guitar => guitar.Replacements;
    public Dictionary<string, string> chordNameReplace_Ukulele => ukulele.Replacements;

    /// <summary>The guitar's library is followed by the ukulele's.</summary>
    public void LoadFingerKinds(Instrument instrument)
    {
        if (instrument == Instrument.Guitar)
            guitar.Load(() => LoadFingerKinds(Instrument.Ukulele));
        else if (instrument == Instrument.Ukulele)
            ukulele.Load(null);
    }

    /// <summary>Asks again for what the server couldn't give while the app started.</summary>
    public void LoadMissingFingerKinds()
    {
        if (ukulele.Fingers.Count == 0)
            LoadFingerKinds(Instrument.Guitar);
    }

    public void LoadChordNameReplace()
    {
        guitar.LoadReplacements();
        ukulele.LoadReplacements();
    }

    public void LoadStringFret_ChordName()
    {
        guitar.LoadShippedNames();
        ukulele.LoadShippedNames();
    }

    public void LoadLevelSplash(int order)
    {
        var archive = ArchiveOf("levelsplashes");
        levelSplashGO = ResLoader.LoadABWithDependencies(archive)?.Load<Template>($"levelSplash-{order}");
        isLevelImageLoaded = true;
        VeskResLoader.UnloadBundle(archive);
    }

    public void LoadShareImageFromLocal(int type, Action<Texture> callback)
    {
        if (ResLoader.LoadABWithDependencies(ArchiveOf("shareimage"))?.Load<Texture>($"ShareImage{type}") is { } texture)
            callback(texture);
    }

    public void LoadImageFromName(string name, Action<Texture?> callback)
    {
        if (ResLoader.LoadABWithDependencies(ArchiveOf(name)) is { } archive)
            callback(archive.Load<Texture>(name));
    }

    /// <summary>A picture that there isn't leaves what the place shows.</summary>
    public void ShowImageFromName(string name, RawImage place) => LoadImageFromName(name, texture =>
    {
        if (texture is not null)
            place.Texture = texture;
    });

    /// <summary>Loads the signed-in user's avatar; one that can't be loaded is replaced by the default.</summary>
    public void LoadAvatar(string? address)
    {
        if (string.IsNullOrEmpty(address) || app.userManager.me is not { } user)
            return;
        AvatarLoader.Fetch(address, picture =>
        {
            if (app.userManager.me == user)
                user.AvatarTex = picture ?? app.userManager.defaultAvatar;
        });
    }

    /// <summary>Loads a picture by address or path; the callback runs only when it arrived.</summary>
    public void LoadRes(string path, Origin origin, Action<WebRequest> callback) => StartRoutine(Fetch(path, origin, callback));

    protected override void OnCreate()
    {
        LoadFingerKinds(Instrument.Guitar);
        LoadChordNameReplace();
    }

    static string ArchiveOf(string name) => $"{GlobalData.CurrentInstrument}/{name}";

    IEnumerator Fetch(string path, Origin origin, Action<WebRequest> callback)
    {
        var isLocal = origin == Origin.Local;
        if (!isLocal)
            app.canvasManager.SetLoadingSplash(true, path);
        var needsScheme = isLocal && !path.StartsWith("file", StringComparison.Ordinal);
        var request = WebRequest.Get(needsScheme ? IOTools.AddressOf(path) : path);
        yield return request;
        if (!isLocal)
            app.canvasManager.SetLoadingSplash(false, path);
        if (request.Error != null || request.Bytes.Length == 0)
            AppLog.Error("下载图片失败");
        else
            callback(request);
    }
}
