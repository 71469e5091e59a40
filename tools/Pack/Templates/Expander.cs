/*
 * Expand walks the loaded tree and builds a new one, filling settings from the variables in scope
 * and leaving the loaded elements as they are. A repeat runs its children once for each scope from
 * Rounds. A use finds its part, gives it parameters through WithParameters, expands it, and lays
 * its remaining settings and children over the result with Override. The parameters must be taken
 * out before Override runs, or they would land on the part's root as settings.
 */
namespace Vesk.Pack;

/// <summary>
/// Writes out a template's <c>use</c>, <c>repeat</c> and <c>if</c>, so that only objects and components remain.
/// </summary>
sealed class Expander(SourceTree sources, Func<string, Element> load)
{
    const int DeepestUse = 24;

    /// <summary>
    /// Counts the uses nested at this moment; entering a 25th is taken for a template that uses
    /// itself.
    /// </summary>
    int depth;

    public Element Expand(string file)
    {
        var root = load(file);
        if (root.Name is not ("node" or "use"))
            throw new ContentException(root.Place, "a template begins with <node> or <use>");
        // Nobody gives the root its parameters, so their defaults hold. The result is empty when
        // the root's own condition fails.
        return Expand(root, WithParameters(root, Variables.None, given: [])).FirstOrDefault()
            ?? throw new ContentException(root.Place, "the root cannot be left out");
    }

    IEnumerable<Element> Expand(Element element, Variables variables)
    {
        // The condition comes first, so the other settings of an element that is left out are not
        // filled.
        if (!IsWanted(element, variables))
            return [];
        // param and define produce nothing here, as WithParameters and FindDefinition read them
        // from the unexpanded tree. A use is copied before it is entered, so its settings and
        // children are filled in the scope where it is written.
        return element.Name switch
        {
            "param" or "define" => [],
            "repeat" => Rounds(Filled(element, variables), variables).SelectMany(round => ExpandChildren(element, round)),
            "use" => Use(Copy(element, variables), variables),
            _ => [Copy(element, variables)],
        };
    }

    /// <summary>
    /// An empty value counts as on for a flag, so it has to be ruled out separately: a condition
    /// that fills to "", "false" or "0" drops the element.
    /// </summary>
    static bool IsWanted(Element element, Variables variables) =>
        element["if"] is not { } condition || variables.Fill(condition) is { Value: not "", IsOn: true };

    IEnumerable<Element> ExpandChildren(Element element, Variables variables) =>
        element.Children.SelectMany(child => Expand(child, variables));

    static Element Filled(Element element, Variables variables)
    {
        var filled = new Element(element.Name, element.Place);
        filled.Settings.AddRange(element.Settings.Where(setting => setting.Name != "if").Select(variables.Fill));
        return filled;
    }

    Element Copy(Element element, Variables variables)
    {
        var copy = Filled(element, variables);
        copy.Children.AddRange(ExpandChildren(element, variables));
        return copy;
    }

    static IEnumerable<Variables> Rounds(Element repeat, Variables variables)
    {
        var first = (int)(repeat["from"]?.Number() ?? 0);
        var names = repeat["as"]?.Value.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries);
        if (repeat["count"] is { } count)
        {
            // from="1" count="3" gives 1, 2 and 3; a negative count gives no rounds.
            return Enumerable.Range(first, Math.Max(0, (int)count.Number()))
                .Select(i => variables.With(names?[0] ?? "i", $"{i}"));
        }
        var each = repeat["each"] ?? throw new ContentException(repeat.Place, "<repeat> needs count or each");
        names ??= ["item"];
        // Several names always need ';' between rows, since spaces divide the cells: each="a 1; b
        // 2" with as="x y" makes two rounds. With one name, the value itself shows whether ';',
        // ',' or a space divides it.
        var divider = each.Value.Contains(';') || names.Length > 1 ? ';' : each.Value.Contains(',') ? ',' : ' ';
        return Split(each.Value, divider, int.MaxValue).Select((row, index) =>
        {
            // The limit leaves the rest of the row to the last name: "3 Play again" for two names
            // gives "3" and "Play again". With one name the row stays whole.
            var cells = Split(row, ' ', names.Length);
            if (cells.Length != names.Length)
                throw new ContentException(each.Place, $"the row '{row}' should have {names.Length} values");
            return names.Zip(cells)
                .Aggregate(variables.With("i", $"{first + index}"), (all, one) => all.With(one.First, one.Second));
        });
    }

    static string[] Split(string text, char divider, int count) =>
        text.Split(divider, count, StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);

    /// <param name="callers">The uses of parts that are themselves only this use; they may give its parameters too.</param>
    List<Element> Use(Element use, Variables outer, params Element[] callers)
    {
        var name = use["template"] ?? throw new ContentException(use.Place, "<use> needs a template");
        if (++depth > DeepestUse)
            throw new ContentException(name.Place, $"'{name.Value}' uses itself");
        use.Remove("template");
        // Definitions in the file where the use was written come before the source tree, so a
        // local one hides a template of the same name.
        var definition = FindDefinition(load(use.Place.File), name.Value);
        var part = definition is null
            ? load(sources.Find(name.Value, AssetKind.Template, name.Place)!.File)
            : definition.Children.Find(child => child.Name != "param")
                ?? throw new ContentException(definition.Place, "it is empty");
        Element[] given = [.. callers, use];
        // A local definition sees the variables around the use, while a template from the source
        // tree starts with none and knows just its parameters.
        var variables =
            WithParameters(part, definition is null ? Variables.None : WithParameters(definition, outer, given), given);
        // A part that is itself a use is entered directly instead of through Expand, to pass the
        // givers on: whoever uses A, whose root uses B, can also set B's parameters. ToList
        // matters because Expand can be lazy: nested uses must run before depth is lowered, and
        // the roots changed below must be the ones returned.
        var roots = part.Name == "use" && IsWanted(part, variables)
            ? Use(Copy(part, variables), variables, given)
            : Expand(part, variables).ToList();
        foreach (var root in roots)
        {
            // A use of "Common/Button" is called "Button" unless the part's root has a name; a
            // name on the use still wins in Override.
            if (root["name"] is null)
                root.Set(new Setting("name", name.Value[(name.Value.LastIndexOf('/') + 1)..], name.Place));
            Override(root, use);
        }
        depth--;
        return roots;
    }

    static Element? FindDefinition(Element scope, string name) =>
        scope.Name == "define" && scope["name"]?.Value == name
            ? scope
            : scope.Children.Select(child => FindDefinition(child, name)).FirstOrDefault(found => found is not null);

    /// <summary>Adds a part's parameters, and takes those that were given out of the element that gave them.</summary>
    static Variables WithParameters(Element part, Variables variables, Element[] given)
    {
        // Each attribute of a param is a parameter, its value being the default. Defaults are
        // filled in order, so a later one can build on an earlier one.
        foreach (var parameter in part.Children.Where(child => child.Name == "param").SelectMany(child => child.Settings))
        {
            // The outermost use stands first in given, so its value wins.
            var value = given.Select(use => use[parameter.Name]).FirstOrDefault(setting => setting is not null);
            variables = variables.With(parameter.Name, (value ?? variables.Fill(parameter)).Value);
            // The name is removed from all givers, not just the one that won, so that none of them
            // later sets it on the root.
            Array.ForEach(given, use => use.Remove(parameter.Name));
        }
        return variables;
    }

    static void Override(Element node, Element changes)
    {
        // A box or abs replaces the whole placement. A lone at or size drops box and abs but keeps
        // its counterpart: at="5,5" over at="0,0" size="10,10" leaves the size.
        if ((changes["box"] ?? changes["abs"]) is not null)
            node.Remove("box", "abs", "at", "size", "width", "height", "inset");
        else if ((changes["at"] ?? changes["size"]) is not null)
            node.Remove("box", "abs");
        changes.Settings.ForEach(node.Set);
        // Listed before anything is added, so new components are not merged with one another, only
        // with those the node already had.
        var components = node.Children.Where(child => child.IsComponent).ToList();
        foreach (var child in changes.Children)
        {
            if (child.Name == "set")
                Override(Descendant(node, child), child);
            else if (components.Find(component => component.Name == child.Name) is { } same)
                same.Absorb(child);
            else
                node.Children.Add(child);
        }
    }

    static Element Descendant(Element root, Element set)
    {
        var path = set["path"] ?? throw new ContentException(set.Place, "<set> needs a path");
        // Without this the path would be written onto the target as a setting.
        set.Remove("path");
        var all = Descendants(root, "").ToList();
        // A full path from the root goes before a mere ending: "Title" means the root's own child
        // of that name before "Panel/Title". Among endings, the first in document order wins.
        return all.Find(node => node.Path == "/" + path.Value).Node
            ?? all.Find(node => node.Path.EndsWith("/" + path.Value, StringComparison.Ordinal)).Node
            ?? throw ContentException.Unknown(path.Place, "child", path.Value, all.Select(node => node.Path[1..]));
    }

    /// <summary>
    /// Goes down through node children alone and lists a parent before its children; the root
    /// itself is not in the list.
    /// </summary>
    static IEnumerable<(string Path, Element Node)> Descendants(Element parent, string path) =>
        parent.Children.Where(child => child.Name == "node").SelectMany(child =>
        {
            var childPath = $"{path}/{child["name"]?.Value}";
            return Descendants(child, childPath).Prepend((childPath, child));
        });
}
