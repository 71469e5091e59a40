using Vesk.App.Practice;
using Vesk.App.Notation;
using Vesk.Hearing;

namespace Vesk.Gallery;

/// <summary>
/// Plays a score with every technique on the roll, again and again, with a synthetic player whom the engine judges.
/// </summary>
public sealed class RollShow : Component, IRollSession
{
    public TextAsset Score = null!;
    public TablatureViewController View = null!;
    public bool Practising;
    public bool Paused;

    /// <summary>Whether the player keeps silent.</summary>
    public bool Missing;

    SteppedRoom room = null!;
    bool? wasMissing;

    public ChordController? Diagrams { get; set; }

    public bool IsPerformance => !Practising;

    public bool IsJudged => true;

    public float SpeedRatio => 1;

    /// <summary>How often a performance has failed.</summary>
    public int Failures { get; private set; }

    public bool IsPlaying() => !Paused;

    public float GetReferenceTime() => (float)room.Engine.Position;

    public void GameOver() => Failures++;

    public void OnScoreLaidOut(MusicXML score) => room.Engine.Open(Hearing.Track.Silent(score.LengthSeconds));

    public void OnNoteNamesSwitched(bool on) { }

    public void Seek(float time)
    {
        room.Engine.Seek(time);
        room.Engine.Play();
        Diagrams?.Clear();
        View.MoveScore(time, time == 0);
    }

    protected override void OnCreate()
    {
        GlobalData.CurrentInstrument = Instrument.Guitar;
        room = Stage.Shared<SteppedRoom>();
        Stage.Provide(room.Engine).RoundTrip = room.RoundTrip;
    }

    protected override void OnStart()
    {
        View.CracteObject(View.Node["_string"], "_stringGuitar");
        View.LoadSongXml(Score.Text);
        View.OnAudioReady((float)room.Engine.Duration);
        View.CalculatePrecisionWidth(SpeedRatio);
        room.Engine.Listening = true;
        Seek(0);
    }

    protected override void Update()
    {
        Diagrams!.Node.Active = Practising;
        if (Paused)
            return;
        if (wasMissing != Missing)
            room.PlayAlong(Timbre.Guitar, Missing ? [] : View.musicData.notes.Where(note => !note.isResets).Select(SoundOf));
        wasMissing = Missing;
        room.Advance(Clock.DeltaTime);
        room.Engine.Dispatch();
        if (room.Engine.State == PlayState.Stopped)
            Seek(0);
        else
            View.MoveScore(GetReferenceTime(), false);
    }

    ScoreNote SoundOf(Note_Node note) => new(
        View.musicData.OnsetSeconds(note),
        [.. note.samePosXNoteList.Prepend(note).Select(Roll.PitchOf).Where(pitch => pitch > 0)],
        note.durationTime);
}
