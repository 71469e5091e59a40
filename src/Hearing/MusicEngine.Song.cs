namespace Vesk.Hearing;

public sealed partial class MusicEngine
{
    public const double SlowestSpeed = 0.5;

    // Callers resume by seeking to where they stopped; that voids no request.
    const double SmallestJump = 0.05;

    Track? track;
    double position;
    int order;
    int pass;

    /// <summary>The song has played to its end. Never raised for a song that was stopped, moved or closed before.</summary>
    public event Action? Ended;

    public PlayState State { get; private set; }

    /// <summary>The length of the open song in seconds; 0 when there is none.</summary>
    public double Duration => track?.Duration ?? 0;

    /// <summary>The song second that is being heard. It never runs backwards, except by a seek.</summary>
    public double Position
    {
        get
        {
            var heard = audio.Timeline.At(audio.Output.Leaving - OutputLatency * Sound.DeviceRate);
            if (State == PlayState.Playing && heard.Order == order)
                position = Math.Clamp(heard.SongTime, position, Duration);
            return position;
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
        Place(State, target);
    }

    void Replace(Track? song)
    {
        track = song;
        BeginPass();
        Place(PlayState.Stopped, 0);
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
        (State, position) = (state, seconds);
        var (song, moment) = (track, new Moment(seconds, Speed, state, ++order, pass));
        Order(() => audio.Output.Player.Place(song, moment));
    }
}
