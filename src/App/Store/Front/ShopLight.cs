namespace Vesk.App.Store;

static class ShopLight
{
    /// <summary>Lets the light on a plinth wander there from the one that was lit before.</summary>
    public static void TakeLightFrom(this Node plinth, Node? litBefore) =>
        plinth.Require<Arrival>("Light").from = new((litBefore ?? plinth).X - plinth.X, 0);
}
