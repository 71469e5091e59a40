namespace Vesk.Hearing;

public sealed partial class MusicEngine
{
    readonly Dictionary<int, Question> questions = new(capacity: 32);
    readonly QuestionPool questionPool = new();
    SoundingStrings? chord;
    SoundingKeys? keys;
    RecordingFile? recording;
    RecordingFile? suspendedRecording;
    RecordingFile? songRecording;
    bool microphoneOn;

    /// <summary>The answer to a request: as soon as it was surely played, else when its window has passed.</summary>
    public event Action<Verdict>? Judged;

    /// <summary>Fifty times a second while <see cref="TunerOn"/>.</summary>
    public event Action<TunerReading>? TunerRead;

    /// <summary>About 37 times a second while a chord is listened for.</summary>
    public event Action<ChordReading>? ChordRead;

    /// <summary>Whenever a key begins or ceases to sound while <see cref="KeysOn"/>.</summary>
    public event Action<KeyReading>? KeysChanged;

    /// <summary>
    /// Keeps the microphone open for judging. The first request sets it; set before the song plays, it lets the engine get to
    /// know the room during the count-in.
    /// </summary>
    public bool Listening
    {
        get;
        set
        {
            field = value;
            if (!value)
                ForgetRequests();
            SwitchMicrophone();
        }
    }

    /// <summary>
    /// What is wrong with the instrument's tuning. It is learnt from what is played, and forgotten with the song, when the tuner is
    /// opened, or no chord is listened for any more: the next strings may be others, or have been tuned.
    /// </summary>
    public Mistuning Mistuning => audio.Ear.Tuning.Mistuning;

    /// <summary>What most missed notes have in common, since the song was last moved; kept until the next one is asked for.</summary>
    public MissReason MissReason => audio.Review.Reason;

    /// <summary>Some note or chord has been waited for, yet no sound of any has come since the microphone was switched on.</summary>
    public bool HearsNothing => HasMicrophone && audio.Review.HearsNothing;

    /// <summary>For how many seconds the open microphone has brought no sound of any note.</summary>
    public double Silence => audio.Review.Silence;

    public bool TunerOn
    {
        get;
        set
        {
            field = value;
            Order(() => audio.TunerOn = value);
            SwitchMicrophone();
            if (!value)
                return;
            Order(audio.Ear.Tuning.Reset);
            Order(audio.Review.Await);
        }
    }

    public bool KeysOn
    {
        get => keys is not null;
        set
        {
            var notes = keys = value ? keys ?? new SoundingKeys() : null;
            Order(() => audio.Keys = notes);
            SwitchMicrophone();
        }
    }

    public bool IsRecording => recording is not null;

    /// <summary>
    /// How loud the learner is in this microphone; 0 while that is unknown. Recordings go by it, and get to know it better.
    /// </summary>
    public float LearnerPower
    {
        get => audio.Input.Level.Mean;
        set => Order(() => audio.Input.Level.Mean = value);
    }

    /// <summary>Asks for one <see cref="Judged"/>. Without a time and a running song, the window is counted from now.</summary>
    /// <exception cref="ArgumentOutOfRangeException">It has more than <see cref="NoteRequest.MostPitches"/> pitches.</exception>
    public void Expect(NoteRequest request)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThan(request.Pitches.Count, NoteRequest.MostPitches);
        var due = request.Time ?? State switch
        {
            PlayState.Playing when request.Window > 0 => Position + request.Window * Speed,
            PlayState.Held when request.Window > 0 => Position,
            _ => (double?)null,
        };
        request = request with { Time = due is { } time && double.IsFinite(time) ? time : null };
        var question = questions[request.Slot] = questionPool.Take(request, pass, State == PlayState.Held);
        if (!Listening)
            Listening = true;
        Send(new Order(null, question));
    }

    /// <summary>Drops all open requests unanswered.</summary>
    public void ForgetRequests()
    {
        questions.Clear();
        Order(audio.Judge.Forget);
    }

    /// <summary>Begins anew to report which of these strings sound; -1 stands for a muted one.</summary>
    public void ListenForChord(IReadOnlyList<int> pitches) => SetChord(new SoundingStrings(pitches, audio.Ear.Spectra));

    /// <summary>Whoever learns a chord strikes many wrong ones, so what they seemed to tell of the tuning is forgotten.</summary>
    public void StopChord()
    {
        SetChord(null);
        Order(audio.Ear.Tuning.Reset);
    }

    /// <summary>
    /// Records the instrument and the song, in time with each other and without pauses, as MP3. A running recording is finished
    /// first.
    /// </summary>
    /// <exception cref="IOException">The file cannot be written.</exception>
    public void StartRecording(string path)
    {
        StopRecording();
        SetRecording(OpenTake(path, new RecordingOfRun(State == PlayState.Playing ? -1 : order)));
    }

    /// <summary>The file is complete when this returns.</summary>
    public void StopRecording()
    {
        var finished = recording ?? suspendedRecording;
        suspendedRecording = null;
        SetRecording(null);
        finished?.Finish();
    }

    /// <summary>Keeps the recording open while the engine plays and hears something else.</summary>
    public void SuspendRecording()
    {
        suspendedRecording ??= recording;
        SetRecording(null);
    }

    /// <summary>The run goes on with what is played next. False if no recording was suspended.</summary>
    public bool ResumeRecording()
    {
        if (suspendedRecording is not { Recording: RecordingOfRun run } file)
            return false;
        var heardSoFar = order;
        Order(() => run.GoOnAfter(heardSoFar));
        suspendedRecording = null;
        SetRecording(file);
        return true;
    }

    /// <summary>A second recording, for a film: it follows the song's clock.</summary>
    /// <exception cref="IOException">The file cannot be written.</exception>
    public void StartSongRecording(string path)
    {
        StopSongRecording();
        SetSongRecording(OpenTake(path, new RecordingOfFilm()));
    }

    /// <summary>The file is complete when this returns.</summary>
    public void StopSongRecording()
    {
        var finished = songRecording;
        SetSongRecording(null);
        finished?.Finish();
    }

    static RecordingFile OpenTake(string path, Recording take)
    {
        try
        {
            return new RecordingFile(path, take);
        }
        catch (Exception error) when (error is UnauthorizedAccessException or ArgumentException)
        {
            throw new IOException(error.Message, error);
        }
    }

    /// <summary>A question that was replaced or forgotten meanwhile gets no verdict.</summary>
    void TakeBack(Question question)
    {
        var verdict = question.ToVerdict();
        questionPool.Return(question);
        if (questions.GetValueOrDefault(verdict.Slot) != question)
            return;
        questions.Remove(verdict.Slot);
        Judged?.Invoke(verdict);
    }

    void SetChord(SoundingStrings? notes)
    {
        chord = notes;
        Order(() => audio.Chord = notes);
        SwitchMicrophone();
        if (notes is not null)
            Order(audio.Review.Ask);
    }

    void SetRecording(RecordingFile? take)
    {
        recording = take;
        Order(() => audio.Recording = take?.Recording);
        SwitchMicrophone();
    }

    void SetSongRecording(RecordingFile? take)
    {
        songRecording = take;
        Order(() => audio.SongRecording = take?.Recording);
        SwitchMicrophone();
    }

    void RaiseKeys(long sounding, float volume)
    {
        var bits = Enumerable.Range(0, 64).Where(bit => (sounding >> bit & 1) != 0);
        KeysChanged?.Invoke(new KeyReading([.. bits.Select(bit => SoundingKeys.LowestKey + bit)], volume));
    }

    void SwitchMicrophone()
    {
        var needed = Listening || TunerOn || KeysOn || IsRecording || songRecording is not null
            || chord is not null || meter is not null;
        if (needed == microphoneOn)
            return;
        microphoneOn = needed;
        if (needed)
            devices.Microphone.Start();
        else
            devices.Microphone.Stop();
        Order(() => audio.SetListening(needed));
    }
}
