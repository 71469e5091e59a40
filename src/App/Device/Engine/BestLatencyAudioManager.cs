namespace Vesk.App.Device;

/// <summary>The scripts' song player and their way to the sound pool. There is one song, so song ids are ignored.</summary>
[Scriptable]
public sealed class BestLatencyAudioManager : Component
{
    const int PoolStreams = 10;
    const int NoId = -1;

    /// <summary>The next play starts from the beginning.</summary>
    public bool toSeekTime;

    string luaFunctionStr = "";
    Action<string>? _onLoad;
    bool hasSong;

    public static BestLatencyAudioManager? instance => Stage.Current.Live<BestLatencyAudioManager>();

    public bool PoolIsInit { get; private set; }

    static SoundPoolBridge Pool => SoundPoolBridge.GetInstance();

    public static BestLatencyAudioManager? GetInstance() => instance;

    /// <param name="path">Within the data folder, with or without that in front.</param>
    /// <param name="onload">Called at once; the song is ready when it has a duration.</param>
    public int LoadMusic(string path, Action<int>? onload)
    {
        luaFunctionStr = "";
        toSeekTime = false;
        hasSong = true;
        var folder = UConfig.DataFolder;
        var file = path.StartsWith(folder, StringComparison.Ordinal) ? path : IOTools.Combine(folder, path);
        PeluAU.SetData_Path(file, default, OnPlaybackStatuschanged);
        onload?.Invoke(0);
        return NoId;
    }

    /// <summary>The script text to run when the song ends. Loading a song clears it.</summary>
    public void SetPlayBackLuaFunction(string text) => luaFunctionStr = text;

    public void PlayMusic(int id)
    {
        if (toSeekTime)
            PeluAU.Seek(0);
        toSeekTime = false;
        PeluAU.Play();
    }

    public void PauseMusic(int id) => PeluAU.Stop();

    public void StopMusic(int id)
    {
        toSeekTime = true;
        PeluAU.Stop();
    }

    /// <summary>Whatever the time, the next play starts from the beginning.</summary>
    public void MusicSeekTo(int id, float time) => toSeekTime = true;

    public float GetCurrentPosition(int id) => PeluAU.GetElapsedFrames();

    public float GetMusicDuration(int id) => PeluAU.GetDuration();

    // These three belong to players of other platforms. Scripts may call them, and the song is not affected.
    public void PauseAllMusic() { }

    public void MusicSetLoop(int id, bool loop) { }

    public void SetIosLoadSFXCallBack(Action<string>? onLoad) { }

    public void InitFsxPool()
    {
        if (!PoolIsInit)
            Pool.initSoundPool(PoolStreams);
        PoolIsInit = true;
    }

    public void ReleasePoolFsx()
    {
        if (PoolIsInit)
            Stage.Live<SoundPoolBridge>()?.release();
        PoolIsInit = false;
    }

    public void SetOnLoadSFX(Action<string>? onLoad) => _onLoad = onLoad;

    public void onSingleCallback(string result) => _onLoad?.Invoke(result);

    /// <param name="paths">Each followed by a comma.</param>
    public int LoadSFX(string paths)
    {
        Pool.setSoundPath(paths[..Math.Max(0, paths.Length - 1)]);
        return NoId;
    }

    public int PlayFSX(int soundId) => Pool.play(soundId);

    public float GetFSXDuration(int soundId) => Pool.GetDuration(soundId);

    public void StopFsx(int streamId) => Pool.stop(streamId);

    public void SetFsxVolume(int streamId, float volume) => Pool.setVolume(streamId, volume);

    protected override void OnDestroy()
    {
        ReleasePoolFsx();
        if (hasSong)
            PeluAU.EndExercise();
    }

    void OnPlaybackStatuschanged(SongStatus status)
    {
        AppLog.Info($"Song status: {status}");
        if (status == SongStatus.Ended && luaFunctionStr != "")
            LuaUtils.GetLuaEnv().DoString(luaFunctionStr);
    }
}
