namespace Vesk.Hearing;

/// <summary>
/// A backing track, decoded and ready to be played at any speed. Making one is slow and may be done on any thread.
/// </summary>
public sealed class Track
{
    const int Step = 128;
    const int StepsCompared = 8;
    const float LeastRise = 2.5f;

    public Track(Sound sound)
    {
        sound = (sound.Channels == 1 ? sound : sound.ToStereo()).Resample(Sound.DeviceRate);
        Left = sound.Channel(0);
        Right = sound.Channels == 1 ? Left : sound.Channel(1);
        Duration = sound.Duration;
        Attacks = FindAttacks();
    }

    Track(double duration) => Duration = duration;

    public double Duration { get; }

    internal float[] Left { get; } = [];

    internal float[] Right { get; } = [];

    /// <summary>The frames at which something is struck, far enough apart for the stretcher to spare each.</summary>
    internal int[] Attacks { get; } = [];

    /// <exception cref="SoundFileException"/>
    public static Track Load(string path) => new(SoundFile.Read(path));

    /// <summary>A track that only keeps time; without a positive length it never ends.</summary>
    public static Track Silent(double seconds) => new(seconds > 0 ? seconds : double.PositiveInfinity);

    int[] FindAttacks()
    {
        var rises = Rises();
        var reach = Stretcher.LeastAttackDistance / Step;
        var attacks = new List<int>();
        for (var step = 0; step < rises.Length; step++)
        {
            var isTop = rises[step] > LeastRise;
            for (var other = Math.Max(0, step - reach); isTop && other <= Math.Min(rises.Length - 1, step + reach); other++)
                isTop = other < step ? rises[other] < rises[step] : rises[other] <= rises[step];
            if (isTop)
                attacks.Add(step * Step);
        }
        return [.. attacks];
    }

    /// <summary>For each step, by what factor the treble after it exceeds that before it.</summary>
    float[] Rises()
    {
        var energy = new float[Left.Length / Step + 1];
        for (var frame = 1; frame < Left.Length; frame++)
        {
            var change = Left[frame] + Right[frame] - Left[frame - 1] - Right[frame - 1];
            energy[frame / Step] += change * change;
        }

        var rises = new float[energy.Length];
        for (var step = StepsCompared; step < energy.Length - StepsCompared; step++)
        {
            float before = 1e-4f, after = 0;
            for (var i = 0; i < StepsCompared; i++)
            {
                before += energy[step - 1 - i];
                after += energy[step + i];
            }
            rises[step] = after / before;
        }
        return rises;
    }
}
