namespace Vesk.Hearing;

/// <summary>Lets the whole engine hear a finished recording, as it would have heard it live.</summary>
public static class Offline
{
    // Seconds after which the audio thread wakes as well.
    const double StepSeconds = 0.003;

    // Live, the engine listens before the song begins; it needs that to foresee the echo of a first note at second 0.
    const int LeadInFrames = Sound.DeviceRate / 4;
    const double LeadIn = (double)LeadInFrames / Sound.DeviceRate;

    // What is left of an echo's delay, in case its first part was overlooked.
    const int SpareFrames = Sound.DeviceRate / 100;

    /// <summary>One verdict for each note, its slot being the note's index.</summary>
    /// <param name="backing">What the speaker played from second 0 on while the recording was made.</param>
    /// <param name="speed">The speed of the song clock: a note at song second t is due at t / speed.</param>
    /// <param name="answered">Is told each verdict with the second of the recording at which it came.</param>
    public static Verdict[] Judge(
        IReadOnlyList<ScoreNote> notes, Sound recording, Sound? backing = null, double speed = 1, bool sung = false,
        bool accompanied = false, Action<Verdict, double>? answered = null)
    {
        var asked = notes.Select((note, index) => Request(note, index, speed) with { Sung = sung, Accompanied = accompanied });
        var requests = new Queue<NoteRequest>(asked.OrderBy(request => request.Time));
        var verdicts = new List<Verdict>();
        var room = new SteppedRoom();
        var microphone = AsHeard(recording);
        var now = 0.0;
        room.Engine.Judged += verdicts.Add;
        room.Engine.Judged += verdict => answered?.Invoke(verdict, now - LeadIn);
        room.Engine.Open(backing is null ? Track.Silent(0) : LineUp(AsHeard(backing), microphone));
        room.Engine.Listening = true;
        room.Engine.Play();
        room.Player.Play(microphone, LeadIn);

        // What is due long after the recording has ended needs no listening.
        var end = LeadIn + recording.Duration + 1;
        while (verdicts.Count + requests.Count < notes.Count || requests.Count > 0 && now < end)
        {
            while (now < end && requests.TryPeek(out var request) && request.Time - request.Window <= now)
                room.Engine.Expect(requests.Dequeue());
            room.Advance(StepSeconds);
            now += StepSeconds;
            room.Engine.Dispatch();
        }
        verdicts.AddRange(requests.Select(Missed));
        return [.. verdicts.OrderBy(verdict => verdict.Slot)];
    }

    /// <summary>The tuner's readings, each with the second of the recording that it tells of.</summary>
    public static IReadOnlyList<(double Seconds, TunerReading Reading)> Tune(Sound recording)
    {
        const double Interval = (double)Tuner.Interval / Listener.Rate;

        var readings = new List<(double Seconds, TunerReading)>();
        var room = new SteppedRoom();
        room.Engine.TunerRead += reading => readings.Add((readings.Count * Interval - Tuner.Delay, reading));
        room.Engine.TunerOn = true;
        room.Play(recording);
        for (var now = 0.0; now < recording.Duration + Tuner.Delay; now += Interval)
        {
            room.Advance(Interval);
            room.Engine.Dispatch();
        }
        return [.. readings.Where(reading => reading.Seconds >= 0)];
    }

    static float[] AsHeard(Sound sound) => sound.ToMicrophone().Samples;

    /// <summary>Moves the track to where it is heard, as a measured latency would. The notes stay where they are.</summary>
    static Track LineUp(float[] track, float[] microphone)
    {
        var start = LeadInFrames + (EchoDelay.Between(track, microphone) - SpareFrames ?? 0);
        return new Track(new Sound([.. new float[start], .. track], 1, Sound.DeviceRate));
    }

    static Verdict Missed(NoteRequest request) =>
        new(request.Slot, false, 0, new PitchVerdicts([.. request.Pitches.Select(midi => new PitchVerdict(midi, false, 0))]));

    static NoteRequest Request(ScoreNote note, int index, double speed) => new(index, note.Pitches)
    {
        Time = LeadIn + note.Time / speed,
        Duration = note.Duration / speed,
        Technique = note.Technique ?? (note.Pitches.Any(midi => midi > 0) ? Technique.Plain : Technique.Percussive),
        Rolled = note.Rolled,
        OpenStrings = note.OpenStrings,
    };
}
