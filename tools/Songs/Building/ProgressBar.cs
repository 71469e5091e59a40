namespace Vesk.Songs;

/// <summary>One line of a terminal that fills while things are made. Anywhere else it prints nothing.</summary>
sealed class ProgressBar(string kind, int total) : IDisposable
{
    const int Width = 40;

    readonly Lock gate = new();
    int made;

    public void Advance()
    {
        lock (gate)
        {
            made++;
            if (!Console.IsOutputRedirected)
                Console.Write($"\r{new string('█', Width * made / total).PadRight(Width, '░')} {made} of {total} {kind}");
        }
    }

    /// <summary>Takes the line away for what is printed next.</summary>
    public void Dispose()
    {
        if (!Console.IsOutputRedirected)
            Console.Write("\r\e[K");
    }
}
