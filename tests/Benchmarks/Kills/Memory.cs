namespace Vesk.Benchmarks;

/// <summary>
/// What a learner has seen of each thing that can be counted, and must find again after every kill, no less and no more.
/// </summary>
sealed class Memory
{
    /// <summary>The app shows this number of a thing.</summary>
    public const string Shown = "shown";

    /// <summary>There will soon be up to this number more of it.</summary>
    public const string Coming = "coming";

    /// <summary>This number more of it is certain, whatever happens now.</summary>
    public const string Due = "due";

    public const string ServerKilled = "server-killed";

    readonly Dictionary<string, (int Seen, int Coming, int Due)> things = [];

    public int ServerKills { get; private set; }

    /// <summary>How often the app ended by itself or said nothing more.</summary>
    public int Failures { get; set; }

    public int SeenAgain { get; private set; }

    public int Lost { get; private set; }

    public int Doubled { get; private set; }

    public void Take(string line)
    {
        switch (line.Split(' '))
        {
            case [Coming, var thing, var number]:
                things[thing] = (things[thing].Seen, int.Parse(number), 0);
                break;
            case [Due, var thing, var number]:
                things[thing] = things[thing] with { Due = int.Parse(number) };
                break;
            case [Shown, var thing, var number]:
                Compare(thing, int.Parse(number));
                break;
            case [ServerKilled]:
                ServerKills++;
                break;
        }
    }

    void Compare(string thing, int shown)
    {
        if (things.TryGetValue(thing, out var known))
        {
            SeenAgain++;
            var isLost = shown < known.Seen + known.Due;
            var isDoubled = shown > known.Seen + known.Coming;
            Lost += isLost ? 1 : 0;
            Doubled += isDoubled ? 1 : 0;
            if (isLost || isDoubled)
                Console.WriteLine($"{thing} was {known.Seen}, {known.Due} to {known.Coming} more were coming, and now it is {shown}");
        }
        things[thing] = (shown, 0, 0);
    }
}
