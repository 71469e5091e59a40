namespace Vesk.Hear;

/// <summary>What rooms, speakers and households do to a signal.</summary>
static class Acoustics
{
    const int Rate = Listener.Rate;

    [ThreadStatic]
    static Fft? signalFft;

    [ThreadStatic]
    static Fft? responseFft;

    public static void Scale(float[] signal, float gain)
    {
        foreach (ref var sample in signal.AsSpan())
            sample *= gain;
    }

    /// <summary>Through a converter with 16 bits, which clips.</summary>
    public static void Digitise(float[] signal, float gain)
    {
        foreach (ref var sample in signal.AsSpan())
            sample = MathF.Round(Math.Clamp(sample * gain, -1, 1) * short.MaxValue) / short.MaxValue;
    }

    /// <summary>Adds a signal at a given root mean square.</summary>
    public static void Mix(float[] into, float[] signal, float level, int at = 0)
    {
        var gain = level / (Dsp.Rms(signal) + 1e-12f);
        for (var i = 0; i < signal.Length && at + i < into.Length; i++)
            into[at + i] += gain * signal[i];
    }

    /// <summary>Through a room whose reverberation has the given gain, and a microphone with a colour of its own.</summary>
    public static float[] InRoom(float[] signal, float reverberation, Random random)
    {
        var seconds = random.Between(0.12, 0.6);
        var tail = new float[(int)(0.8 * seconds * Rate)];
        for (var i = random.Next(Rate / 1000, Rate / 150); i < tail.Length; i++)
            tail[i] = random.Noise() * (float)Math.Pow(1000, -i / (seconds * Rate));
        Scale(tail, reverberation / MathF.Sqrt(Dsp.Dot(tail, tail)));
        tail[0] = 1;
        for (var band = 0; band < 4; band++)
            Equalise(tail, 100 * Math.Pow(2, random.Between(0, 6)), random.Gain(-9, 9));
        HighPass(tail, random.OneOf(20.0, 60, 120, 220));
        return Convolve(signal, tail);
    }

    /// <summary>Through a body that favours some partials, rings at each pluck and wakes the open strings.</summary>
    public static float[] ThroughBody(float[] signal, Random random)
    {
        var response = new float[Rate / 2];
        response[0] = 1;
        void AddMode(double hertz, double seconds, double gain)
        {
            var phase = random.Between(0, Math.Tau);
            for (var i = 0; i < Math.Min(response.Length, 5 * seconds * Rate); i++)
            {
                response[i] += (float)(2 * gain / (seconds * Rate) * Math.Exp(-i / (seconds * Rate))
                    * Math.Cos(Math.Tau * hertz * i / Rate + phase));
            }
        }

        var liveliness = random.Between(4, 20);
        for (var mode = random.Next(6, 40); mode > 0; mode--)
        {
            var hertz = 90 * Math.Pow(2, random.Between(0, 5.3));
            AddMode(hertz, random.Between(10, 45) / (Math.PI * hertz), random.Gain(-3, liveliness));
        }
        foreach (var midi in OpenStrings.Guitar.Reverse())
        {
            for (var partial = 1; partial <= 4; partial++)
                AddMode(partial * Pitch.ToHertz(midi), 0.15, random.Gain(-15, liveliness - 6));
        }
        var result = Convolve(signal, response);
        Scale(result, Dsp.Rms(signal) / (Dsp.Rms(result) + 1e-12f));
        return result;
    }

    /// <summary>Through a headset that passes nothing above some frequency.</summary>
    public static float[] Muffled(float[] signal, double hertz)
    {
        const int Taps = 33;

        var response = Enumerable.Range(-Taps / 2, Taps).Select(tap => (float)Dsp.LowPass(tap, 2 * hertz / Rate, Taps));
        return Convolve(signal, [.. response]);
    }

    /// <summary>Through a microphone too small for the lowest notes.</summary>
    public static void Thin(float[] signal, double hertz)
    {
        for (var pass = 0; pass < 3; pass++)
            HighPass(signal, hertz);
    }

    /// <summary>Cut off at a share of its peak.</summary>
    public static float[] Clipped(float[] signal, float share)
    {
        var most = share * signal.Max(Math.Abs);
        return Array.ConvertAll(signal, sample => Math.Clamp(sample, -most, most));
    }

    /// <summary>Through a small speaker that distorts, comes late and runs on a clock of its own.</summary>
    public static float[] FromSpeaker(float[] track, Random random)
    {
        var drive = (float)random.OneOf(0.01, 0.01, 0.01, 0.8, 0.8, 1.5, 1.5, 4);
        var delay = random.Between(0, random.OneOf(0.06, 0.14)) * Rate;
        var step = 1 + (random.Sometimes(0.5) ? random.Between(-50e-6, 50e-6) : 0);
        var played = new float[track.Length];
        for (var i = 0; i < played.Length; i++)
        {
            var place = i * step - delay;
            if (place >= 1 && place < track.Length - 3)
                played[i] = MathF.Tanh(drive * Instrument.Cubic(track, place)) / drive;
        }
        return InRoom(played, random.Sometimes(0.15) ? 0 : random.Gain(-16, 3), random);
    }

    public static float[] Hiss(int length, Random random)
    {
        var noise = new float[length];
        var colour = random.OneOf(0, 0, 0.8f, 0.97f);
        var state = 0f;
        var hum = random.Sometimes(0.3) ? random.Gain(-15, 3) / (1 - colour * colour) : 0;
        var mains = random.OneOf(50, 60);
        var cycle = Enumerable.Range(0, Rate / mains).Select(i => Math.Tau * mains * i / Rate)
            .Select(phase => (float)new[] { 1, 2, 3, 5 }.Sum(partial => Math.Sin(partial * phase + partial) / partial))
            .ToArray();
        for (var i = 0; i < length; i++)
            noise[i] = (state = colour * state + random.Noise()) + MathF.Sqrt(hum) * cycle[i % cycle.Length];
        return noise;
    }

    public static float[] Knock(Random random)
    {
        var knock = new float[Rate / 5];
        var colour = random.NextSingle();
        var seconds = random.Between(0.003, 0.04);
        var state = 0f;
        for (var i = 0; i < knock.Length; i++)
            knock[i] = state = colour * state + random.Noise() * (float)Math.Exp(-i / (seconds * Rate));
        Equalise(knock, random.Between(90, 600), random.Gain(0, 20));
        return knock;
    }

    static void HighPass(float[] signal, double hertz)
    {
        var low = 0f;
        var pull = (float)(Math.Tau * hertz / Rate);
        foreach (ref var sample in signal.AsSpan())
            sample -= low += pull * (sample - low);
    }

    /// <summary>A peaking filter about an octave wide.</summary>
    public static void Equalise(float[] signal, double hertz, double gain)
    {
        var angle = Math.Tau * hertz / Rate;
        var width = Math.Sin(angle) / 2.8;
        var root = Math.Sqrt(gain);
        var turn = -2 * Math.Cos(angle);
        double in1 = 0, in2 = 0, out1 = 0, out2 = 0;
        foreach (ref var sample in signal.AsSpan())
        {
            var sum = (1 + width * root) * sample + turn * (in1 - out1) + (1 - width * root) * in2 - (1 - width / root) * out2;
            in2 = in1;
            in1 = sample;
            out2 = out1;
            out1 = sum / (1 + width / root);
            sample = (float)out1;
        }
    }

    static float[] Convolve(float[] signal, float[] response)
    {
        const int Size = 1 << 15;

        // Their tables take longer to work out than a convolution.
        var fft = signalFft ??= new Fft(Size);
        var filter = responseFft ??= new Fft(Size);
        var piece = new float[Size];
        response.CopyTo(piece, 0);
        filter.Forward(piece);
        var result = new float[signal.Length];
        for (int start = 0, step = Size - response.Length; start < signal.Length; start += step)
        {
            Array.Clear(piece);
            signal.AsSpan(start, Math.Min(step, signal.Length - start)).CopyTo(piece);
            fft.Forward(piece);
            Dsp.Turn(fft.Re, fft.Im, filter.Re, filter.Im);
            fft.Inverse(piece);
            Dsp.Add(piece.AsSpan(0, Math.Min(Size, result.Length - start)), result.AsSpan(start));
        }
        return result;
    }
}
