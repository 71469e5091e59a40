namespace Vesk.App.Framework;

/// <summary>The base of the widgets in top bars and on maps.</summary>
public abstract class WidgetViewBase : VeskElement
{
    /// <summary>The widget is placed at run time into a slot of another screen.</summary>
    public bool isDynamic;

    public Node rtf => Node;

    public abstract void Init();

    [Scriptable]
    public abstract void Show();

    [Scriptable]
    public abstract void Hide();

    [Scriptable]
    public abstract void UpdateView();

    protected override void OnCreate()
    {
        if (isDynamic)
        {
            rtf.SetScale(1);
            rtf.AnchoredPosition = Vector2.Zero;
        }
        Init();
    }
}
