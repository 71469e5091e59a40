namespace Vesk.App.Framework;

/// <summary>Holds named arrangements of the objects below it, and applies one on request.</summary>
public sealed class SnapShotMgr : Component
{
    const string Position = "anchoredPosition";
    const string Size = "sizeDelta";
    const string Scale = "localScale";

    public SnapShot[] _snapShots = [new()];
    public string lastApplied = "";

    /// <summary>An arrangement as JSON, in the form that <see cref="TakeSnapShot"/> writes.</summary>
    public sealed class SnapShot
    {
        public string snapShotName = "snapShot0";
        public string snapShotData = "";
    }

    public void Apply(string snapShotName)
    {
        if (_snapShots.Length == 0)
            return;
        lastApplied = snapShotName;
        if (Array.Find(_snapShots, shot => shot.snapShotName == snapShotName) is { } found)
            Apply(JsonTree.Parse(found.snapShotData), Node);
    }

    public JsonTree TakeSnapShotForSelf(int depth) => TakeSnapShot(Node, depth);

    /// <summary>Records an object and so many levels below it.</summary>
    public static JsonTree TakeSnapShot(Node target, int depth)
    {
        var shot = new JsonTree { ["name"] = target.Name };
        (string, Vector2)[] pairs = [(Position, target.AnchoredPosition), (Size, target.SizeDelta), (Scale, target.Scale)];
        foreach (var (key, pair) in pairs)
            (shot[$"{key}.x"], shot[$"{key}.y"]) = (pair.X, pair.Y);
        if (target.Get<Text>() is { } text)
            shot["fontSize"] = (int)text.FontSize;
        shot["active"] = target.Active;
        if (depth < 1 || target.ChildCount == 0)
            return shot;

        var children = shot["children"] = JsonTree.NewArray();
        foreach (var child in target.Children)
            children.Add(TakeSnapShot(child, depth - 1));
        return shot;
    }

    static void Apply(JsonTree shot, Node node)
    {
        node.AnchoredPosition = Pair(shot, Position) ?? node.AnchoredPosition;
        node.SizeDelta = Pair(shot, Size) ?? node.SizeDelta;
        node.Scale = Pair(shot, Scale) ?? node.Scale;
        if (shot.Has("active"))
            node.Active = shot["active"].AsBool;
        if (shot.Has("fontSize"))
            node.Get<Text>()?.FontSize = shot["fontSize"].AsInt;
        foreach (var entry in shot["children"].Take(node.ChildCount))
        {
            if (node.Find(entry["name"].Text) is { } child)
                Apply(entry, child);
        }
    }

    static Vector2? Pair(JsonTree shot, string key) =>
        shot.Has($"{key}.x") && shot.Has($"{key}.y") ? new Vector2(shot[$"{key}.x"].AsFloat, shot[$"{key}.y"].AsFloat) : null;
}
