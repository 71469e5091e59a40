namespace Vesk.App.Framework;

/// <summary>Reports when the slider on its object is touched and let go.</summary>
public sealed class MySlider : Component, IPointerDownHandler, IPointerUpHandler
{
    public Action? downEvent { get; set; }

    public Action? upEvent { get; set; }

    public void OnPointerDown(PointerEvent e) => downEvent?.Invoke();

    public void OnPointerUp(PointerEvent e) => upEvent?.Invoke();
}
