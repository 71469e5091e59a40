namespace Vesk.Hearing;

public sealed partial class MusicEngine
{
    public const double SlowestSpeed = 0.5;

    // Callers resume by seeking to where they stopped; that voids no request.
    const double SmallestJump = 0.05;
    const double TimeForLastNotes = 0.2;

    Track? track;
    double position;
    int order;
    int pass;

    /// <summary>Where the loop was heard to have begun again; null once the caller has followed.</summary>
    Moment? nextPass;

    /// <summary>
    /// The song, or its <see cref="Loop"/>, has played to its end. Never raised for a song that was stopped, moved or closed before.
    /// </summary>
    public event Action? Ended;

    public PlayState State { get; private set; }

    /// <summary>The length of the open song in seconds; 0 when there is none.</summary>
    public double Duration => track?.Duration ?? 0;

    /// <summary>The song second that is being heard. It never runs backwards, except by a seek.</summary>
    public double Position
    {
        get
        {
            var heard = Heard;
            var seconds = heard.SongTimeIn(pass);
            if (State == PlayState.Playing && heard.Order == order && seconds >= 0)
                position = Math.Clamp(seconds, position, Duration);
            return position;
        }
    }

    /// <summary>
    /// What is played again and again. Sound is made ahead, so it goes back by itself, and by whole beats: the beat goes on, and a
    /// pass begins up to half a beat beside the start, or up to a beat after that of the song. Position and requests stay with the
    /// last notes until <see cref="Ended"/> tells the caller to seek to the start. Only the first pass of a solo has the accompaniment.
    /// </summary>
    public (double Start, double End, bool IsSolo)? Loop
    {
        get;
        set
        {
            field = value;
            (double, double, bool)? way =
                value is (var start, var end, var isSolo) ? (Math.Min(end, Duration), WholeBeats(start, end), isSolo) : null;
            Order(() => audio.Output.Player.Loop = way);

            // The sound may have gone back already where the old loop ended.
            if (State == PlayState.Playing && audio.Timeline.At(audio.Output.Left.Count).Pass != pass)
                Place(State, Position);
        }
    }

    /// <summary>From <see cref="SlowestSpeed"/> to 1, other values being brought into that range. The pitch stays.</summary>
    public double Speed
    {
        get;
        set
        {
            var speed = double.IsNaN(value) ? 1 : Math.Clamp(value, SlowestSpeed, 1);
            if (speed != field)
                Order(() => audio.Output.Player.SetSpeed(speed));
            field = speed;
        }
    } = 1;

    public bool AccompanimentOn
    {
        get;
        set
        {
            field = value;
            Order(() => audio.Output.Player.AccompanimentOn = value);
        }
    } = true;

    public bool MetronomeOn
    {
        get;
        set
        {
            field = value;
            Order(() => audio.Output.Player.MetronomeOn = value);
        }
    }

    public Metre Metre
    {
        get;
        set
        {
            field = value;
            Order(() => audio.Output.Player.Metre = value);
        }
    }

    Moment Heard => audio.Timeline.At(audio.Output.Leaving - OutputLatency * Sound.DeviceRate);

    /// <summary>Takes a song, stopped at its beginning. Speed, metre and switches stay as they are.</summary>
    public void Open(Track song)
    {
        Replace(song);
        Order(audio.Review.Forget);
    }

    /// <summary>Drops the song and all open requests, ends <see cref="Listening"/>, and forgets the <see cref="Mistuning"/>.</summary>
    public void Close()
    {
        Replace(null);
        Listening = false;
        Order(audio.Ear.Tuning.ForgetMistuning);
    }

    public void Play() => Enter(PlayState.Playing);

    public void Stop() => Enter(PlayState.Stopped);

    /// <summary>Stands still in silence while open requests wait for their notes.</summary>
    public void Hold() => Enter(PlayState.Held);

    /// <summary>
    /// Moves the song and leaves its state alone. Open requests are dropped unanswered, unless it hardly moves.
    /// </summary>
    public void Seek(double seconds, bool keepRequests = false)
    {
        var target = double.IsFinite(seconds) ? Math.Clamp(seconds, 0, Duration) : 0;
        if (!keepRequests && Math.Abs(target - Position) > SmallestJump)
            BeginPass();
        if (nextPass is { } next && target == Loop?.Start)
        {
            nextPass = null;
            pass = next.Pass;
            position = Math.Max(0, next.SongTime);
        }
        else
        {
            Place(State, target);
        }
    }

    void Replace(Track? song)
    {
        track = song;
        BeginPass();
        Place(PlayState.Stopped, 0);
        Loop = null;
    }

    void BeginPass()
    {
        pass++;
        ForgetRequests();
        Order(audio.Review.EndRun);
    }

    void Enter(PlayState state)
    {
        if (state != State && track is not null)
            Place(state, Position);
    }

    void Place(PlayState state, double seconds)
    {
        State = state;
        position = seconds;
        nextPass = null;
        var song = track;
        var moment = new Moment(seconds, Speed, state, ++order, pass);
        Order(() => audio.Output.Player.Place(song, moment));
    }

    double WholeBeats(double start, double end)
    {
        const double Rounding = 0.01;
        var beat = Metre.SecondsPerBeat;
        return Metre.IsKnown ? beat * Math.Min(Math.Round((end - start) / beat), Math.Floor(end / beat + Rounding)) : end - start;
    }

    void WatchLoop()
    {
        var heard = Heard;
        if (nextPass is not null || State != PlayState.Playing || heard.Order != order || heard.Pass <= pass)
            return;
        if (Loop is not (_, var end, _) || questions.Count > 0 && heard.SongTimeIn(pass) < end + TimeForLastNotes * Speed)
            return;
        nextPass = heard;
        Ended?.Invoke();
    }
}
