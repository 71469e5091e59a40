namespace Vesk.App.Worlds;

/// <summary>A section of the song book: a strip of cards that are copies of one template.</summary>
public abstract class SongBookManagerFather : VeskElement
{
    public readonly List<Node> cloneList = [];

    /// <summary>Where the first card begins.</summary>
    public float startPositionX;

    public float spacing;
    public Node selfContent = null!;
    public Node selfItem = null!;

    public abstract void InitItems();

    public abstract void SetLayout();

    /// <summary>Forgets the former copies, which stay, and makes others.</summary>
    public void CloneItem(int num, Node template)
    {
        cloneList.Clear();
        for (var i = 0; i < num; i++)
        {
            var clone = template.Clone(selfContent);
            clone.AnchoredPosition = Vector2.Zero;
            clone.Active = true;
            cloneList.Add(clone);
        }
        template.Active = false;
    }
}
