namespace Vesk.App.Practice;

/// <summary>Makes objects from the practice templates, and keeps those that come and go for the next time.</summary>
public sealed class PracticeParts
{
    readonly Dictionary<string, Template> _name2Prefab = [];
    readonly GameObjectPool pool = new();

    public Node Create(Node parent, string name)
    {
        if (!_name2Prefab.TryGetValue(name, out var template))
        {
            template = VeskResLoader.LoadOneObject_Base($"Prefabs/UI/Practice/{name}") as Template;
            _name2Prefab[name] = template ?? throw new KeyNotFoundException($"There is no practice template \"{name}\".");
        }
        var node = template.Instantiate(parent);
        node.Name = name;
        return node;
    }

    /// <summary>A spare object or a new one, shown as the parent's last child.</summary>
    public Node Take(Node parent, string name) => pool.GetFromPool(name, parent) ?? Create(parent, name);

    public void Return(Node node) => pool.ReturnToPool(node);

    /// <summary>Makes spare objects now, so that none has to be made while a song plays.</summary>
    public void Stock(Node parent, string name, int count)
    {
        for (var made = 0; made < count; made++)
            Return(Create(parent, name));
    }
}
