namespace Vesk.Benchmarks;

/// <summary>Learners play, buy and sign in while their apps and servers are killed at any moment.</summary>
public sealed class KillsBenchmark : IBenchmark
{
    public string Group => "kills";

    public void Run(Report report) => new MortalLives(Group, learners: 4, leastKills: 50).Run(report);
}

/// <summary>Learners only pay, for coins and for the freight of gifts, while their apps and servers are killed.</summary>
public sealed class PaymentsBenchmark : IBenchmark
{
    public string Group => MortalLearner.OnlyPays;

    public void Run(Report report) => new MortalLives(Group, learners: 3, leastKills: 30).Run(report);
}
