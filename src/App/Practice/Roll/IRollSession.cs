using Vesk.App.Notation;

namespace Vesk.App.Practice;

/// <summary>What the roll needs of the run that it shows: a component on the roll's object or above it.</summary>
public interface IRollSession
{
    bool IsPerformance { get; }

    /// <summary>Song seconds that pass in a real second.</summary>
    float SpeedRatio { get; }

    ChordController? Diagrams { get; }

    /// <summary>Also true while a guide holds the song and listens.</summary>
    bool IsPlaying();

    /// <summary>The second of the song that is being heard.</summary>
    float GetReferenceTime();

    void GameOver();

    void OnScoreLaidOut(MusicXML score);

    void OnNoteNamesSwitched(bool on);
}
