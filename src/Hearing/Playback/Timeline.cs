namespace Vesk.Hearing;

/// <summary>Where the song stood at one frame of output.</summary>
/// <param name="Order">Counts the orders given to the player, so that outdated sound can be told from new.</param>
/// <param name="Pass">Counts the jumps after which earlier requests are void.</param>
/// <param name="Back">By how many seconds the song went back to begin this pass of a loop; 0 in the first one.</param>
readonly record struct Moment(double SongTime, double Speed, PlayState State, int Order, int Pass, double Back = 0)
{
    /// <summary>The song second as that pass counts it, which goes on for its last notes when the next one has begun; else NaN.</summary>
    public double SongTimeIn(int pass) => Pass == pass ? SongTime : Pass == pass + 1 && Back > 0 ? SongTime + Back : double.NaN;
}

/// <summary>Remembers the song time of the last seconds of output. Written on the audio thread, readable on any.</summary>
sealed class Timeline
{
    public const int BlockFrames = 240;

    const int Blocks = 1024;

    readonly Moment[] moments = new Moment[Blocks];
    long count;

    /// <summary>The frame of output that was in the air when the microphone took its frame 0.</summary>
    public long MicrophoneShift { get; set; }

    public void Add(Moment blockStart)
    {
        moments[count % Blocks] = blockStart;
        Volatile.Write(ref count, count + 1);
    }

    public Moment At(double outputFrame)
    {
        var known = Volatile.Read(ref count);
        if (known == 0)
            return default;
        var block = Math.Clamp((long)(outputFrame / BlockFrames), Math.Max(0, known - Blocks / 2), known - 1);
        var moment = moments[block % Blocks];
        var elapsed = Math.Min(outputFrame - block * BlockFrames, BlockFrames) / Sound.DeviceRate;
        return moment.State == PlayState.Playing ? moment with { SongTime = moment.SongTime + elapsed * moment.Speed } : moment;
    }

    /// <summary>What the learner was hearing when making the listener's given sample.</summary>
    public Moment AtHeard(double sample) => At(2 * sample + MicrophoneShift);
}
