namespace Vesk.App.Framework;

/// <summary>What screens remember from one visit to the next. Another learner, or another instrument, begins anew.</summary>
static class Visits
{
    /// <summary>To be asked for while the screen opens: when it closes, learner and instrument may have changed.</summary>
    public static T Last<T>() where T : class, new()
    {
        var kept = Stage.Current.Shared<Kept<T>>();
        var owner = (ServerInterface.getUserId(), GlobalData.CurrentInstrument);
        if (kept.Owner != owner)
        {
            kept.Owner = owner;
            kept.Visit = new T();
        }
        return kept.Visit;
    }

    sealed class Kept<T> where T : class, new()
    {
        public (string Learner, Instrument Instrument) Owner;
        public T Visit = new();
    }
}
