namespace Vesk.Scene;

// Each event goes to the object hit or its nearest ancestor with a handler for it, and there to every such component.

public interface IPointerDownHandler
{
    void OnPointerDown(PointerEvent e);
}

/// <summary>Hears the end of a press, wherever the pointer is by then, and when another object's drag cancels it.</summary>
public interface IPointerUpHandler
{
    void OnPointerUp(PointerEvent e);
}

public interface IPointerClickHandler
{
    void OnPointerClick(PointerEvent e);
}

public interface IPointerEnterHandler
{
    void OnPointerEnter(PointerEvent e);
}

public interface IPointerExitHandler
{
    void OnPointerExit(PointerEvent e);
}

/// <summary>What the three drag handlers share: the nearest object with any of them gets the whole drag.</summary>
public interface IDragTarget
{
    /// <summary>A press has begun that may become this object's drag.</summary>
    void OnDragPossible(PointerEvent e)
    {
    }

    /// <summary>False offers a beginning drag to the ancestors first, as a row of cards does with one that goes upward.</summary>
    bool WantsDrag(PointerEvent e) => true;
}

public interface IBeginDragHandler : IDragTarget
{
    void OnBeginDrag(PointerEvent e);
}

public interface IDragHandler : IDragTarget
{
    void OnDrag(PointerEvent e);
}

public interface IEndDragHandler : IDragTarget
{
    void OnEndDrag(PointerEvent e);
}

public interface IScrollHandler
{
    void OnScroll(PointerEvent e);
}

/// <summary>Hears that its object became the selected one, by a press or by <see cref="PointerDispatcher.Select"/>.</summary>
public interface ISelectHandler
{
    void OnSelect();

    void OnDeselect()
    {
    }
}

/// <summary>Gives the mouse cursor its shape over an object and its descendants.</summary>
public interface ICursorSource
{
    CursorShape Cursor { get; }
}
