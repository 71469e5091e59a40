using System.Collections.Concurrent;
using System.Reflection;

namespace Vesk.Scene;

/// <summary>Marks a public member that is a view of other state, so that a copy of the object leaves it alone.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class NotCopiedAttribute : Attribute;

/// <summary>
/// A public field or property, as templates and copies see it. <see cref="Set"/> is null where it is read-only.
/// </summary>
public sealed record Member(string Name, Type Type, Func<object, object?> Get, Action<object, object?>? Set, bool IsCopied)
{
    const BindingFlags Public = BindingFlags.Instance | BindingFlags.Public;

    static readonly ConcurrentDictionary<Type, Member[]> known = new();

    /// <summary>Fields first, then properties, each in the order of their declaration.</summary>
    public static IReadOnlyList<Member> Of(Type type) => known.GetOrAdd(type, static type =>
    [
        .. type.GetFields(Public).Select(From),
        .. type.GetProperties(Public)
            .Where(property => property.CanRead && property.GetIndexParameters().Length == 0).Select(From),
    ]);

    static Member From(FieldInfo field) =>
        new(field.Name, field.FieldType, field.GetValue, field.IsInitOnly ? null : field.SetValue, Copies(field));

    static Member From(PropertyInfo property) =>
        new(property.Name, property.PropertyType, property.GetValue, property.GetSetMethod() == null ? null : property.SetValue,
            Copies(property));

    static bool Copies(MemberInfo member) => !member.IsDefined(typeof(NotCopiedAttribute));
}
