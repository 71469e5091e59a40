namespace Vesk.App.Framework;

/// <summary>Shows the latest lines of the log over the app, for accounts whose profile asks for it.</summary>
public sealed class LogViewer : Component, IDrawScope
{
    const int ShownLines = 120;
    const int LongestLine = 300;

    public Node window = null!;
    public Text lines = null!;

    int shownCount = -1;

    /// <summary>Puts the viewer's button on the canvas, unless it is there.</summary>
    public static void Create()
    {
        if (Stage.Current.Live<LogViewer>() == null)
            VeskResLoader.LoadAndInstantiate_Base("prefabs/ui/logviewer", CanvasManager.instance.Node);
    }

    public void Toggle() => window.Active = !window.Active;

    protected override void Update()
    {
        if (!window.Active || shownCount == AppLog.Current.Count)
            return;
        shownCount = AppLog.Current.Count;
        lines.Value = string.Join('\n', AppLog.Current.Recent().TakeLast(ShownLines).Reverse().Select(Format));
        lines.Node.Height = lines.PreferredHeight;
    }

    // An angle bracket in a line must not be taken for a mark.
    static string Format(LogLine line)
    {
        var text = line.Text[..Math.Min(line.Text.Length, LongestLine)].Replace('<', '‹');
        return line.Level switch
        {
            LogLevel.Error => $"<color=#FF9C9C>{text}</color>",
            LogLevel.Warning => $"<color=#F3C641>{text}</color>",
            _ => text,
        };
    }
}
