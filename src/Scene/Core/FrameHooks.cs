/*
 * Reflects over a component class once and caches the answer by type, so later lookups cost only a
 * dictionary read.
 */
using System.Collections.Concurrent;
using System.Reflection;

namespace Vesk.Scene;

/// <summary>Which per-frame hooks a component class overrides; the others cost nothing.</summary>
readonly record struct FrameHooks(bool FixedUpdate, bool Update, bool LateUpdate)
{
    static readonly ConcurrentDictionary<Type, FrameHooks> known = new();

    public static FrameHooks Of(Type type) => known.GetOrAdd(type, static type => new FrameHooks(
        Overrides(type, nameof(Component.FixedUpdate)),
        Overrides(type, nameof(Component.Update)),
        Overrides(type, nameof(Component.LateUpdate))));

    /// <summary>
    /// The lookup yields the most derived override, so Component as declaring type means none
    /// exists; NonPublic matches because the hooks are protected internal.
    /// </summary>
    static bool Overrides(Type type, string hook) =>
        type.GetMethod(hook, BindingFlags.Instance | BindingFlags.NonPublic, Type.EmptyTypes)?.DeclaringType != typeof(Component);
}
