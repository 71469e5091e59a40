/*
 * Each Pump carries out waiting orders, feeds the speaker and, while listening, cuts the
 * microphone's sound into hops that the judge, the review and the optional listeners work through.
 * The output runs first, because the input is lined up with the frame that is leaving the
 * speaker's queue. Judged questions come back through HandBack and leave as reports, together with
 * readings and the end of a song.
 */
using System.Runtime.CompilerServices;

namespace Vesk.Hearing;

/// <summary>All that happens on the audio thread. Orders come in and reports go out through mailboxes.</summary>
sealed class AudioPath
{
    const int HopsPerChordReading = 5;
    const int KeyVolumeSamples = Listener.Rate / 8;

    // Readings are dropped rather than crowd out verdicts while nobody collects them.
    const int RoomForVerdicts = 1024;

    readonly Tuner tuner;
    bool listening;
    int endedOrder = -1;
    long lastKeys;

    public AudioPath(SoundDevices devices)
    {
        Output = new OutputPath(devices, Timeline);
        Input = new InputPath(devices.Microphone, Output, Timeline);
        Ear = new Ear(Input.Listener, Timeline);
        Review = new RunReview(Ear);
        Judge = new Judge(Ear, HandBack);
        tuner = new Tuner(Input.Listener.Clean);
        MakeTables();
    }

    public Mailbox<Order> Orders { get; } = new(1024);

    public Mailbox<Report> Reports { get; } = new(2 * RoomForVerdicts);

    public Timeline Timeline { get; } = new();

    public OutputPath Output { get; }

    public InputPath Input { get; }

    public Ear Ear { get; }

    public Judge Judge { get; }

    public RunReview Review { get; }

    public int OutputLatencyFrames { get; set; }

    public bool TunerOn { get; set; }

    public SoundingStrings? Chord { get; set; }

    public SoundingKeys? Keys { get; set; }

    public Recording? Recording { get; set; }

    public Recording? SongRecording { get; set; }

    public LatencyMeter? Meter { get; set; }

    /// <summary>
    /// Resume passes its silence to the listener alone and not through Hear, so nothing is judged
    /// or recorded from it.
    /// </summary>
    public void SetListening(bool on)
    {
        listening = on;
        if (!on)
            return;
        Input.Resume();
        Review.Begin();
    }

    public void Pump()
    {
        while (Orders.TryTake(out var order))
        {
            order.Action?.Invoke();
            if (order.Question is not { } question)
                continue;
            Review.Ask(question);
            Judge.Ask(question);
        }
        Output.Pump(Meter);
        ReportEnd();
        // Playing and its end do not depend on listening, so both are dealt with before this.
        if (!listening)
            return;

        Input.Read();
        while (Input.TryHearHop())
            Hear();
        if (Meter?.Listen(Input.Raw, Input.Offset) == true)
            Reports.TryPost(new Report(ReportKind.Latency, Meter, Meter.ClicksDone));
    }

    /// <summary>What is made at first use would otherwise be made on the audio thread; that includes the sorter.</summary>
    static void MakeTables()
    {
        foreach (var type in new[] { typeof(Metronome), typeof(HalfRate), typeof(EchoBands), typeof(LatencyMeter) })
            RuntimeHelpers.RunClassConstructor(type.TypeHandle);
        new float[2].AsSpan().Sort();
    }

    void HandBack(Question question)
    {
        Review.Add(question);
        if (question.Answer is { } note)
            Input.Level.AddNote(note.Sample);
        Reports.TryPost(new Report(ReportKind.Judged, question));
    }

    void ReportEnd()
    {
        var heard = Timeline.At(Output.Leaving - OutputLatencyFrames);
        // Measured at the frame being heard now, not the one last written. Without a track the
        // comparison with null is false, so nothing ends; endedOrder keeps the end from being
        // reported again with each pump.
        if (heard.State != PlayState.Playing || heard.Order == endedOrder || !(heard.SongTime >= Output.Player.Track?.Duration))
            return;
        endedOrder = heard.Order;
        Reports.TryPost(new Report(ReportKind.Ended, Number: heard.Order));
    }

    void Hear()
    {
        // The judge comes before the recording, so a note handed back during this hop already
        // counts for the level.
        Judge.Listen();
        Review.Listen();
        Chord?.Listen(Ear);
        Keys?.Listen(Ear);
        if (Recording is not null || SongRecording is not null)
            Input.Record(Recording, SongRecording);
        // With 2048 places, readings stop once 1024 or fewer are free. lastKeys then stays as it
        // was, so a change of keys that lasts is still reported later.
        if (Reports.Room <= RoomForVerdicts)
            return;

        var listener = Input.Listener;
        if (TunerOn && tuner.TryRead(out var reading))
            Reports.TryPost(new Report(ReportKind.Tuner, Reading: reading));
        // Hop 10 gives 10 % 5 = 0 and is reported; hops 11 to 14 are not.
        if (Chord is not null && listener.Count / Listener.Hop % HopsPerChordReading == 0)
            Reports.TryPost(new Report(ReportKind.Chord, Chord, Chord.Sounding));
        if (Keys is not null && Keys.Sounding != lastKeys)
        {
            var volume = Dsp.Rms(listener.Clean.Last(KeyVolumeSamples));
            Reports.TryPost(new Report(ReportKind.Keys, Keys, Keys.Sounding, new TunerReading(0, 0, volume)));
        }
        // Without keys this falls back to 0, so the next set is compared with silence and not with
        // the old one.
        lastKeys = Keys?.Sounding ?? 0;
    }
}
