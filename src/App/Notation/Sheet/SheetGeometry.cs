namespace Vesk.App.Notation;

/// <summary>Where measures and moments lie on a sheet of three measures a row. y counts down from the first row's top.</summary>
public sealed class SheetGeometry(MusicXML score, float width, int strings, bool hasLyric)
{
    public const int measuresCountOnRow = 3;
    public const float StringHeight = 21.6f;

    /// <summary>How far a row's first string lies below its top; chord diagrams and techniques stand above it.</summary>
    public const float StaffTop = 176;

    /// <summary>How far the first beat lies behind the bar line.</summary>
    public const float Inset = 40;

    public MusicXML Score => score;

    public int Strings => strings;

    public float measureWidth => width / measuresCountOnRow;

    public float measureHeight => strings == 6 ? (hasLyric ? 400 : 340) : (hasLyric ? 368 : 311.2f);

    public float notesHeight => (strings - 1) * StringHeight;

    /// <summary>A little less than its share of the measure, so that a last short note stays clear of the bar line.</summary>
    public float beatWidth => (measureWidth - Inset - 8) / Math.Max(score.beats, 1);

    public int Rows => (score.GetMeasureCount() + measuresCountOnRow - 1) / measuresCountOnRow;

    /// <summary>The left end of a measure's first string.</summary>
    public Vector2 Origin(int measure) =>
        new(measure % measuresCountOnRow * measureWidth, measure / measuresCountOnRow * measureHeight + StaffTop);

    public float X(float beat) => Inset + beat * beatWidth;

    public (int Measure, float Beat) Locate(double seconds)
    {
        var measure = score.GetMeasureCount() - 1;
        var quarters = score.Tempo.QuartersAt(seconds);
        while (measure > 0 && StartOf(measure) > quarters + 0.01)
            measure--;
        return (measure, (float)Math.Clamp((quarters - StartOf(measure)) / score.Quarters(1), 0, score.beats));
    }

    /// <summary>The moment under a point; none beyond the last measure.</summary>
    public double? TimeAt(Vector2 point)
    {
        var column = Math.Clamp((int)(point.X / measureWidth), 0, measuresCountOnRow - 1);
        var measure = Math.Max((int)(point.Y / measureHeight), 0) * measuresCountOnRow + column;
        if (measure >= score.GetMeasureCount())
            return null;
        var beat = Math.Clamp((point.X - Origin(measure).X - Inset) / beatWidth, 0, score.beats);
        return score.Tempo.SecondsAt(StartOf(measure) + score.Quarters(beat));
    }

    double StartOf(int measure) => score.GetMeasure(measure).StartQuarters;
}
