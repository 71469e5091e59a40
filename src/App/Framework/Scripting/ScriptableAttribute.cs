namespace Vesk.App.Framework;

/// <summary>
/// Opens a class with its public members, or a single member, to scripts. What is not marked stays out of reach.
/// </summary>
[AttributeUsage(AttributeTargets.All, Inherited = false)]
public sealed class ScriptableAttribute(string? name = null) : Attribute
{
    /// <summary>What scripts call the class, if not by its own name.</summary>
    public string? Name { get; } = name;
}

/// <summary>Keeps one member of a <see cref="ScriptableAttribute">scriptable</see> class from scripts.</summary>
[AttributeUsage(AttributeTargets.All, Inherited = false)]
public sealed class NotScriptableAttribute : Attribute;
