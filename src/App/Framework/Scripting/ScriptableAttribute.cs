namespace Vesk.App.Framework;

/// <summary>Opens a class with its public members, or a single member, to scripts. What is not marked stays out of reach.</summary>
[AttributeUsage(AttributeTargets.All, Inherited = false)]
public sealed class ScriptableAttribute : Attribute;

/// <summary>Keeps one member of a <see cref="ScriptableAttribute">scriptable</see> class from scripts.</summary>
[AttributeUsage(AttributeTargets.All, Inherited = false)]
public sealed class NotScriptableAttribute : Attribute;
