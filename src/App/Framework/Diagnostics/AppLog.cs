namespace Vesk.App.Framework;

public enum LogLevel { Info, Warning, Error }

public sealed record LogLine(LogLevel Level, string Text);

/// <summary>
/// The log output of the run: "app.log" in the data folder, beside those of the last runs, and the latest lines for the log
/// viewer. Any thread may write.
/// </summary>
public sealed class AppLog : IDisposable
{
    const int KeptLines = 500;
    const int KeptRuns = 5;
    const string Files = "app*.log";

    readonly Lock gate = new();
    readonly Queue<LogLine> recent = new();
    TextWriter? file;

    /// <summary>Raised for each error, also while the log is off.</summary>
    public event Action<string>? ErrorWritten;

    public static AppLog Current => Stage.Current.Shared<AppLog>();

    /// <summary>Off, nothing is written at all.</summary>
    public bool Enabled { get; set; } = true;

    /// <summary>How many lines this run has written.</summary>
    public int Count { get; private set; }

    public static void Info(object? text) => Current.Write(LogLevel.Info, $"{text}");

    public static void Warn(object? text) => Current.Write(LogLevel.Warning, $"{text}");

    public static void Error(object? text) => Current.Write(LogLevel.Error, $"{text}");

    public LogLine[] Recent()
    {
        lock (gate)
            return [.. recent];
    }

    public void Write(LogLevel level, string text)
    {
        if (level == LogLevel.Error)
            ErrorWritten?.Invoke(text);
        if (!Enabled)
            return;
        lock (gate)
        {
            if (recent.Count == KeptLines)
                recent.Dequeue();
            recent.Enqueue(new LogLine(level, text));
            Count++;
            Append(text);
        }
    }

    /// <summary>Forgets what this run and those before have written.</summary>
    public void Clear()
    {
        lock (gate)
        {
            file?.Dispose();
            file = null;
            Array.ForEach(Directory.GetFiles(UConfig.DataFolder, Files), path => AtomicFile.TryDelete(path));
            recent.Clear();
        }
    }

    public void Dispose()
    {
        lock (gate)
        {
            file?.Dispose();
            file = TextWriter.Null;
        }
    }

    void Append(string text)
    {
        try
        {
            file ??= Stage.Current.TryGet<LaunchOptions>() is { } options ? Open(options.DataFolder) : TextWriter.Null;
            file.WriteLine(text);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            file = TextWriter.Null;
        }
    }

    static StreamWriter Open(string folder)
    {
        string PathOf(int age) => Path.Combine(folder, age == 0 ? "app.log" : $"app.{age}.log");

        Directory.CreateDirectory(folder);
        for (var age = KeptRuns - 1; age > 0; age--)
        {
            if (File.Exists(PathOf(age - 1)))
                File.Move(PathOf(age - 1), PathOf(age), overwrite: true);
        }
        return new StreamWriter(PathOf(0)) { AutoFlush = true };
    }
}
