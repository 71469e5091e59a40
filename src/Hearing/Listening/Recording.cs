namespace Vesk.Hearing;

/// <summary>A take under way: the audio thread mixes it, the controlling thread encodes it.</summary>
sealed class Recording(string path)
{
    const int BufferedSeconds = 20;
    const float TrackGain = 0.5f;
    const float Knee = 0.8f;

    readonly FileStream file = File.Create(path);
    readonly Mp3Writer writer = new(channels: 2);
    readonly Mailbox<(float Left, float Right)> frames = new(BufferedSeconds * Sound.DeviceRate);

    public void Add(float instrument, float trackLeft, float trackRight) =>
        frames.TryPost((Limit(instrument + TrackGain * trackLeft), Limit(instrument + TrackGain * trackRight)));

    public void Encode()
    {
        while (frames.TryTake(out var frame))
        {
            writer.Add(frame.Left);
            writer.Add(frame.Right);
        }
    }

    public void Finish()
    {
        using (file)
        {
            Encode();
            file.Write(writer.Finish());
        }
    }

    static float Limit(float sample)
    {
        var excess = Math.Abs(sample) - Knee;
        return excess <= 0 ? sample : MathF.CopySign(Knee + (0.95f - Knee) * MathF.Tanh(excess / (0.95f - Knee)), sample);
    }
}
