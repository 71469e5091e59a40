using System.Collections.Frozen;
using System.Reflection;

namespace Vesk.App.Framework;

/// <summary>
/// What scripts reach of the layers that know nothing of them: the scene, and a few values of the base library.
/// </summary>
static class SceneBindings
{
    static readonly Type[] Families = [typeof(Component), typeof(Tween), typeof(SignalBase), typeof(Enum)];

    static readonly Type[] Others =
    [
        typeof(Node), typeof(Routine), typeof(Wait), typeof(Tweening), typeof(Color), typeof(Rect), typeof(Vector2),
        typeof(Sprite), typeof(Texture), typeof(Insets), typeof(Screen), typeof(Clip), typeof(AudioClip), typeof(Voice),
        typeof(Input), typeof(Touch), typeof(PointerEvent),
        typeof(Template), typeof(TextAsset), typeof(SpriteAtlas), typeof(Archive),
        typeof(TimeSpan), typeof(DateTimeOffset),
    ];

    // Calls by name reach private operations, the stage holds the devices, and the date comes from the app's clock.
    static readonly FrozenSet<string> Withheld = ["Call", "Send", "Bind", "Bindings", "Stage", "Clock", "Now", "UtcNow"];

    public static FrozenSet<Type> Types { get; } =
        [.. typeof(Node).Assembly.GetExportedTypes().Where(type => Families.Any(type.IsAssignableTo)), .. Others];

    public static bool Allows(MemberInfo member) => !Withheld.Contains(member.Name);
}
