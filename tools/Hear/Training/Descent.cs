namespace Vesk.Hear;

/// <summary>Takes nets down the gradients that some threads have added up, on all cores.</summary>
sealed class Descent(Layer[][] nets, float highestRate)
{
    const int WarmingSteps = 100;

    int stepsDone;

    /// <param name="passes">Each thread's, one for each net.</param>
    /// <param name="progress">The share of the whole course that lies behind.</param>
    public void Step(IReadOnlyList<Pass[]> passes, double progress)
    {
        var rate = (float)(highestRate * Math.Min((double)++stepsDone / WarmingSteps, 1 - progress));
        var places = nets.SelectMany((layers, net) => layers.Select((_, depth) => (net, depth)));
        Parallel.ForEach(places, place =>
        {
            float[][] gradients = [.. passes.Select(own => own[place.net].Gradients[place.depth])];
            foreach (var gradient in gradients.Skip(1))
                Dsp.Add(gradient, gradients[0]);
            nets[place.net][place.depth].Update(gradients[0], rate);
            Array.ForEach(gradients, Array.Clear);
        });
    }
}
