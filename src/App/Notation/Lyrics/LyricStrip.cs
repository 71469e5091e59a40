namespace Vesk.App.Notation;

/// <summary>A song's words, line by line, lit as they are sung.</summary>
[Scriptable]
public sealed class LyricStrip : Component
{
    /// <summary>The strip runs ahead of the song, so that a word lights up before it is sung.</summary>
    const float delayTime = 0.05f;

    const float CountDownLead = 3.1f;

    /// <summary>The dots stand before the first line until it begins.</summary>
    const float DotRoom = 96;

    LyricTimeline? timeline;

    public bool hasLyric => timeline != null;

    Node showLyricMask => field ??= Node["showLyricMask"];

    Node lyricMask => field ??= Node["lyricMask"];

    Node lyricProgress => field ??= Node["lyricProgress"];

    CachedText lyricTextDown => field ??= Node.Require<CachedText>("lyricTextDown");

    CachedText lyricTextUp => field ??= Node.Require<CachedText>("lyricTextUp");

    /// <exception cref="FormatException">The script is malformed or has no lines.</exception>
    public void Init(string lyricContent)
    {
        timeline = new LyricTimeline([.. KSC.InitKsc(lyricContent).Add.Values], WidthOf);
        foreach (var line in timeline.Texts)
            CachedText.Prepare(line, lyricTextDown.FontSize);
        Node.Active = true;
        ShowTime(0);
    }

    public void Paint(Color ink, Color sung)
    {
        lyricTextDown.Color = ink;
        lyricTextUp.Color = sung;
        foreach (var dot in lyricProgress.GetAllBelow<Image>())
            dot.Color = sung;
    }

    public void ShowTime(float time)
    {
        if (timeline == null)
            return;
        for (var dot = 0; dot < lyricProgress.ChildCount; dot++)
            lyricProgress[dot].Active = time < timeline.Start - CountDownLead + dot;
        var dotRoom = lyricProgress.Children.Any(dot => dot.Active) ? DotRoom : 0;
        var (line, swept) = timeline.At(time + delayTime);
        lyricTextDown.Value = lyricTextUp.Value = line;
        var width = lyricTextDown.PreferredWidth;
        var scale = dotRoom > 0 ? Math.Min(1, (showLyricMask.Width - dotRoom) / width) : 1;
        lyricTextDown.Node.SetScale(scale);
        lyricMask.SetScale(scale);
        lyricTextDown.Node.X = lyricMask.X = PlaceOf(width * scale, swept, dotRoom);
        lyricMask.Width = swept;
    }

    /// <summary>
    /// The middle, or right of the dots, where a long line is smaller. Later it slides left, so that the sweep stays in the middle
    /// until the line's end is in view.
    /// </summary>
    float PlaceOf(float width, float swept, float dotRoom)
    {
        var window = showLyricMask.Width;
        return dotRoom > 0 || width <= window
            ? Math.Max((window - width) / 2, dotRoom)
            : -Math.Clamp(swept - window / 2, 0, width - window);
    }

    float WidthOf(string words)
    {
        var testText = Node.Require<Text>("testText");
        testText.Value = words;
        return testText.PreferredWidth;
    }
}
