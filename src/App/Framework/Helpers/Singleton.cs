namespace Vesk.App.Framework;

/// <summary>The base of a class with one instance in a run, made on first use.</summary>
public abstract class Singleton<T> where T : class, new()
{
    public static T Instance => Stage.Current.Shared<T>();

    public virtual void Dispose()
    {
    }
}
