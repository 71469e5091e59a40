/*
 * Turns the settings and child elements of one component into field data. Compile sends attributes
 * to FromAttribute and child elements, grouped by name, to FromElements; both find the member by
 * name or item type and let its type choose the form of the value. Plain values end in FromText,
 * while a record leads back into Compile with its own type. References are resolved from the given
 * node, and the archives of assets are added to the caller's dependencies along the way.
 */
using System.Collections.Concurrent;
using System.Reflection;

namespace Vesk.Pack;

/// <summary>Compiles the fields of the components of one object, each as its type demands.</summary>
sealed partial class FieldCompiler(Workshop shop, SourceAsset template, DraftNode node, HashSet<string> dependencies)
{
    /// <summary>
    /// Looked up by the member's exact type, not by its base types.
    /// </summary>
    static readonly Dictionary<Type, AssetKind> AssetTypes = new()
    {
        [typeof(Sprite)] = AssetKind.Picture, [typeof(Texture)] = AssetKind.Picture, [typeof(SpriteAtlas)] = AssetKind.Atlas,
        [typeof(AudioClip)] = AssetKind.Sound, [typeof(TextAsset)] = AssetKind.Text, [typeof(Template)] = AssetKind.Template,
    };

    /// <summary>
    /// Shared by all compilers, so reflection over a type's members need not be repeated; the
    /// dictionary allows use from several threads.
    /// </summary>
    static readonly ConcurrentDictionary<Type, Member[]> SettableMembers = new();
    static readonly FieldValue Nothing = new FieldValue.Nothing();

    public FieldData[] Compile(Type type, Element element)
    {
        var fields = new List<FieldData>();
        // Every setting and every group of elements gets its own Try, and a field is added after
        // its value has compiled.
        foreach (var setting in element.Settings)
            shop.Problems.Try(() => fields.Add(FromAttribute(type, setting)));
        foreach (var group in element.Children.GroupBy(child => child.Name))
            shop.Problems.Try(() => fields.Add(FromElements(type, [.. group])));
        return [.. fields];
    }

    static Member[] Settable(Type type) => SettableMembers.GetOrAdd(type, static type => [.. Member.Of(type).Where(IsSettable)]);

    /// <summary>
    /// Signals, records and list classes count even without a setter. An array needs one.
    /// </summary>
    static bool IsSettable(Member member) =>
        member.Set is not null || member.Type.IsAssignableTo(typeof(SignalBase)) || IsRecord(member.Type)
        || member.Type.IsClass && !member.Type.IsArray && Literals.ItemTypeOf(member.Type) is not null;

    /// <summary>
    /// A record here is a struct or a class with a public parameterless constructor that is written
    /// field by field, because it can't be read from one text and is neither a component nor a
    /// collection.
    /// </summary>
    static bool IsRecord(Type type) =>
        !Literals.CanParse(type) && type != typeof(object) && !type.IsAssignableTo(typeof(Component))
        && !type.IsAssignableTo(typeof(System.Collections.IEnumerable))
        && (type.IsValueType || type.GetConstructor(Type.EmptyTypes) is not null);

    /// <summary>Where two members differ only in case, the exact one counts.</summary>
    static Member? Named(Type type, string name) => Array.Find(Settable(type), member => member.Name == name)
        ?? Array.Find(Settable(type), member => member.Name.Equals(name, StringComparison.OrdinalIgnoreCase));

    static ContentException UnknownField(Type type, string name, Place place) =>
        ContentException.Unknown(place, $"field of {type.Name}", name, Settable(type).Select(member => member.Name));

    FieldData FromAttribute(Type owner, Setting setting)
    {
        var member = Named(owner, setting.Name) ?? throw UnknownField(owner, setting.Name, setting.Place);
        // Shown text is treated apart because six digits there become a text id, not a literal.
        if (owner.IsAssignableTo(typeof(Text)) && member.Name == nameof(Text.Value))
            return new FieldData(member.Name, ShownText(setting));
        // For other strings whose name ends in "Id", a six-digit value must exist in the text
        // table, but it is still stored as a plain string.
        if (member.Type == typeof(string) && member.Name.EndsWith("Id", StringComparison.Ordinal)
            && TextTable.IsId(setting.Value))
        {
            shop.Texts.Require(setting.Value, setting.Place);
        }
        // A track's path is looked for below this object only, unlike a "#" reference, which also
        // tries the ancestors.
        if (owner == typeof(Track) && member.Name == nameof(Track.Path) && node.Search(setting.Value) is null)
            throw node.UnknownChild(setting.Value, setting.Place);
        var value = FromText(member.Type, setting);
        // Only literals can be tried out now; references and assets are not yet objects.
        if (IsRecord(owner) && value is FieldValue.Literal literal)
            TrySetter(owner, member, literal, setting.Place);
        return new FieldData(member.Name, value);
    }

    /// <summary>A record may read its text further when it is set, as a track does with its keys.</summary>
    static void TrySetter(Type owner, Member member, FieldValue.Literal literal, Place place)
    {
        try
        {
            // The value is set on a throwaway instance, just to let the setter object. Its
            // exception arrives wrapped, so the inner message is the one reported.
            member.Set?.Invoke(Activator.CreateInstance(owner)!, Literals.Parse(member.Type, literal.Text));
        }
        catch (TargetInvocationException failure)
        {
            throw new ContentException(place, failure.InnerException!.Message);
        }
    }

    FieldValue ShownText(Setting setting)
    {
        if (!TextTable.IsId(setting.Value))
        {
            // A leading "=" keeps digits from being taken for an id: "=100203" shows 100203. A
            // lone "=" stays as it is.
            return new FieldValue.Literal((setting.Value is ['=', _, ..] ? setting.Value[1..] : setting.Value)
                .Replace("\\n", "\n"));
        }
        shop.Texts.Require(setting.Value, setting.Place);
        return new FieldValue.TextId(setting.Value);
    }

    FieldData FromElements(Type owner, List<Element> elements)
    {
        var first = elements[0];
        // Elements named after a list's item type are themselves the items, so several of them
        // side by side fill one list. This is tried before the member names.
        if (Settable(owner).FirstOrDefault(member => Literals.ItemTypeOf(member.Type)?.Name == first.Name) is { } list)
            return new FieldData(list.Name, ItemsOf(Literals.ItemTypeOf(list.Type)!, elements));
        var member = Named(owner, first.Name) ?? throw UnknownField(owner, first.Name, first.Place);
        // An element named after the list is a wrapper, and its children are the items. Several
        // wrappers of the same name are joined.
        return new FieldData(member.Name, Literals.ItemTypeOf(member.Type) is { } itemType
            ? ItemsOf(itemType, elements.SelectMany(element => element.Children))
            : FromElement(member.Type, first));
    }

    FieldValue.Items ItemsOf(Type itemType, IEnumerable<Element> items) =>
        new([.. items.Select(item => FromElement(itemType, item))]);

    FieldValue FromElement(Type type, Element element)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (IsRecord(type))
            return new FieldValue.Record(Compile(type, element));
        return FromText(type, element["value"] ?? throw new ContentException(element.Place, $"<{element.Name}> needs a value"));
    }

    /// <summary>
    /// The order of the cases matters. Strings come first, so "null" or "#x" stays text in them,
    /// and lists come before the test for empty, so an empty value gives an empty list and not
    /// Nothing.
    /// </summary>
    FieldValue FromText(Type type, Setting setting)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type == typeof(string))
            return new FieldValue.Literal(setting.Value.Replace("\\n", "\n"));
        if (type.IsAssignableTo(typeof(SignalBase)))
            return new FieldValue.Items([.. Split(setting, ',').Select(listener => Listener(type, listener))]);
        if (Literals.ItemTypeOf(type) is { } itemType)
        {
            return new FieldValue.Items(
                [.. Split(setting, DividerOf(itemType, setting)).SelectMany(item => ListItems(itemType, item))]);
        }
        // An attribute that is merely present switches a flag on, in line with Setting.IsOn.
        if (type == typeof(bool) && setting.Value == "")
            return new FieldValue.Literal("true");
        // An empty value means Nothing for classes only; an empty number or enum goes on to the
        // parser.
        if (setting.Value == "null" || setting.Value == "" && !type.IsValueType)
            return Nothing;
        if (Literals.CanParse(type))
            return Literal(type, setting);
        if (setting.Value.StartsWith('#'))
            return Reference(type, node.Resolve(setting.Value[1..], setting.Place), setting);
        // A member of type object accepts an asset of any kind, so no kind is passed on.
        if (AssetTypes.TryGetValue(type, out var kind) || type == typeof(object))
            return Asset(type == typeof(object) ? null : kind, setting);
        throw new ContentException(setting.Place, IsRecord(type)
            ? $"{setting.Name} is a {type.Name}: write it as a child element"
            : $"{setting.Name} is a {type.Name}: refer to an object with '#{setting.Value}'");
    }

    /// <summary>
    /// Items that may hold commas themselves need ';'. A ';' anywhere in the value also chooses it:
    /// "a,b;c" is then two items, "a,b" and "c".
    /// </summary>
    static char DividerOf(Type itemType, Setting setting) =>
        Literals.IsCompound(itemType) || Literals.ItemTypeOf(itemType) is not null || setting.Value.Contains(';') ? ';' : ',';

    /// <summary>
    /// A blank value has no items and a trailing divider adds none, but "a,,b" keeps the empty one
    /// in the middle. The copies keep name and place for error messages.
    /// </summary>
    static IEnumerable<Setting> Split(Setting setting, char divider) =>
        string.IsNullOrWhiteSpace(setting.Value)
            ? []
            : setting.Value.TrimEnd(divider).Split(divider, StringSplitOptions.TrimEntries)
                .Select(item => setting with { Value = item });

    FieldValue.Literal Literal(Type type, Setting setting)
    {
        var text = type == typeof(Color) ? shop.Look.Color(setting.Value, setting.Place) : setting.Value;
        try
        {
            // Parsed only as a check; what is stored is the text, with a colour already resolved
            // by the look.
            Literals.Parse(type, text);
            return new FieldValue.Literal(text);
        }
        catch (Exception failure) when (failure is FormatException or OverflowException)
        {
            throw type.IsEnum
                ? ContentException.Unknown(setting.Place, type.Name, text, Enum.GetNames(type))
                : new ContentException(setting.Place, $"{setting.Name}=\"{text}\" is no {type.Name}");
        }
    }

    FieldValue Asset(AssetKind? kind, Setting setting)
    {
        // When Find returns null without throwing, the field is stored as Nothing.
        if (shop.Sources.Find(setting.Value, kind, setting.Place, template.File) is not { } asset)
            return Nothing;
        if (asset.IsPart)
            throw new ContentException(setting.Place, $"'{asset.Path}' is a part: it can be used, but not loaded");
        // Assets of the template's own archive and built-in ones need no entry.
        if (asset.Archive != template.Archive && !asset.IsBuiltIn)
            dependencies.Add(asset.Archive);
        return new FieldValue.Asset(asset.Archive, asset.Name);
    }
}
