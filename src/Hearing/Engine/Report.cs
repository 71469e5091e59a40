namespace Vesk.Hearing;

/// <summary>Something that the audio thread has to tell.</summary>
/// <param name="Source">The question, listener or measurement that it is about, so that outdated reports can be dropped.</param>
readonly record struct Report(ReportKind Kind, object? Source = null, long Number = 0, TunerReading Reading = default);

enum ReportKind
{
    Ended,
    Judged,
    Tuner,
    Chord,
    Keys,
    Latency,
}
