using Vesk.Hearing;

namespace Vesk.App.Device;

/// <summary>Short sounds from files, numbered from 1 as they are asked for. How many play at once is limited.</summary>
public sealed class SoundPoolBridge : Component
{
    const string ObjName = "__SoundPoolBridge";
    const string LoadFailed = "-1";

    readonly Dictionary<int, AudioClip?> sounds = [];
    readonly SortedList<int, Voice> streams = [];
    int maxStreams;
    int lastStream;
    int releases;

    public static SoundPoolBridge GetInstance() =>
        Stage.Current.Live<SoundPoolBridge>() ?? Stage.Current.Root.AddChild(ObjName).Add<SoundPoolBridge>();

    public void initSoundPool(int maxSize)
    {
        release();
        maxStreams = maxSize;
    }

    /// <summary>Loads files of the data folder, separated by commas. Each is answered with its id, or with "-1".</summary>
    public void setSoundPath(string paths)
    {
        foreach (var path in paths.Split(',', StringSplitOptions.RemoveEmptyEntries))
            Load(sounds.Count + 1, Path.Combine(UConfig.DataFolder, path));
    }

    /// <returns>The stream's id; 0 when there is no such sound. In a full pool the oldest stream gives way.</returns>
    public int play(int musicId)
    {
        MobileLogUtils.Log($"musicId = {musicId}");
        if (maxStreams <= 0 || Node.GetOrAdd<AudioSource>().PlayOneShot(sounds.GetValueOrDefault(musicId)) is not { } voice)
            return 0;
        foreach (var (id, _) in streams.Where(stream => stream.Value.IsOver).ToList())
            streams.Remove(id);
        if (streams.Count >= maxStreams)
            stop(streams.GetKeyAtIndex(0));
        streams[++lastStream] = voice;
        return lastStream;
    }

    public bool IsPlaying(int streamID) => streams.GetValueOrDefault(streamID)?.IsPlaying == true;

    public void stop(int streamID)
    {
        if (streams.Remove(streamID, out var voice))
            voice.Stop();
    }

    public void setVolume(int streamId, float Volume) => streams.GetValueOrDefault(streamId)?.Volume = Math.Clamp(Volume, 0, 1);

    public float GetDuration(int musicId) => sounds.GetValueOrDefault(musicId)?.Length ?? 0;

    public void release()
    {
        Node.Get<AudioSource>()?.Stop();
        streams.Clear();
        sounds.Clear();
        maxStreams = 0;
        releases++;
    }

    public void onSingleCallback(string result) => BestLatencyAudioManager.instance?.onSingleCallback(result);

    void Load(int id, string path)
    {
        var pool = releases;
        sounds[id] = null;
        Stage.Background(() => SoundFile.Read(path), job =>
        {
            var sound = job.Error == null ? job.Result : null;
            if (pool != releases)
                return;
            if (sound != null)
                sounds[id] = new AudioClip(Path.GetFileName(path), sound.Samples, sound.Channels, sound.SampleRate);
            onSingleCallback(sound != null ? $"{id}" : LoadFailed);
        });
    }
}
