using Vesk.App.Notation;

namespace Vesk.App.Practice;

/// <summary>What the roll needs of the run that it shows: a component on the roll's object or above it.</summary>
public interface IRollSession
{
    bool IsPerformance { get; }

    /// <summary>False while a learner without an instrument only looks on.</summary>
    bool IsJudged { get; }

    /// <summary>Song seconds that pass in a real second.</summary>
    float SpeedRatio { get; }

    ChordController? Diagrams { get; }

    /// <summary>Also true while a guide holds the song and listens.</summary>
    bool IsPlaying();

    /// <summary>Too many notes of a performance went wrong.</summary>
    void GameOver();

    void OnScoreLaidOut(MusicXML score);

    void OnNoteNamesSwitched(bool on);
}
