namespace Vesk.App.Account;

/// <summary>The list of area codes: a few rows that move with the pointer and are refilled as they leave at either end.</summary>
public sealed class DropController : Component, IBeginDragHandler, IDragHandler, IEndDragHandler, IScrollHandler
{
    const int creatNum = 15;
    const float MaxStep = 20;
    const int StepsPerNotch = 4;

    /// <summary>Where the last row rests at the end of the list.</summary>
    const float down = -342.75f;

    public float interval;

    /// <summary>Above this height the first row moves to the end.</summary>
    public float upLimit;

    /// <summary>Below this height the last row moves to the front.</summary>
    public float downLimit;

    public float barDownLimit;
    public Node item = null!;

    readonly List<DropItem> currItems = [];
    JsonTree json = JsonTree.Missing;
    float barBeginY;
    float posY;
    bool beyondLimitUp;
    bool beyondLimitDown;

    /// <summary>Where the first row rests at the start of the list.</summary>
    float top => item.Y;

    float Pitch => item.Height + interval;
    DropItem First => currItems[0];
    DropItem Last => currItems[^1];

    public static float LimitTheDrag(float distance) => Math.Clamp(distance, -MaxStep, MaxStep);

    public void OnBeginDrag(PointerEvent e) => posY = HeightOf(e);

    public void OnDrag(PointerEvent e)
    {
        Move(LimitTheDrag(HeightOf(e) - posY));
        posY = HeightOf(e);
    }

    public void OnEndDrag(PointerEvent e) => ResetPos();

    public void OnScroll(PointerEvent e)
    {
        for (var left = -e.Scroll.Y * StepsPerNotch * MaxStep; left != 0; left -= LimitTheDrag(left))
            Move(LimitTheDrag(left));
        ResetPos();
    }

    /// <summary>Lets a list that was pulled past one of its ends snap back.</summary>
    public void ResetPos()
    {
        if (beyondLimitDown)
            Shift(down - Last.Node.Y);
        if (beyondLimitUp || (beyondLimitDown && First.Node.Y < top))
            Shift(top - First.Node.Y);
        beyondLimitUp = beyondLimitDown = false;
    }

    public void MoveBar()
    {
        var firstInView = First.order + Math.Max(First.Node.Y - top, 0) / Pitch;
        Node["bar"].Y = barBeginY - Math.Abs(barDownLimit - barBeginY) * firstInView / json.Count;
    }

    protected override void OnCreate()
    {
        json = StrRes.GetAreaCodes();
        barBeginY = Node["bar"].Y;
        for (var order = 0; order < Math.Min(creatNum, json.Count); order++)
        {
            var row = item.Clone();
            row.Name = $"{order}";
            row.Active = true;
            currItems.Add(Fill(row.Require<DropItem>(), order, top - order * Pitch));
        }

        item.Active = false;
    }

    float HeightOf(PointerEvent e) => e.PositionIn(Node).Y;

    void Move(float distance)
    {
        if (beyondLimitUp || beyondLimitDown || currItems.Count == 0)
            return;

        Shift(distance);
        if (Last.Node.Y < downLimit && First.order > 0)
        {
            currItems.Insert(0, Fill(Last, First.order - 1, First.Node.Y + Pitch));
            currItems.RemoveAt(currItems.Count - 1);
        }
        else if (First.Node.Y > upLimit && Last.order < json.Count - 1)
        {
            currItems.Add(Fill(First, Last.order + 1, Last.Node.Y - Pitch));
            currItems.RemoveAt(0);
        }

        beyondLimitUp = First.order == 0 && First.Node.Y < top;
        beyondLimitDown = Last.order == json.Count - 1 && Last.Node.Y > down;
    }

    void Shift(float distance)
    {
        foreach (var row in currItems)
            row.Node.Y += distance;
        MoveBar();
    }

    DropItem Fill(DropItem row, int order, float y)
    {
        row.SetItem(order, json[order]["name"].Text, json[order]["code"].Text);
        row.Node.Y = y;
        return row;
    }
}
