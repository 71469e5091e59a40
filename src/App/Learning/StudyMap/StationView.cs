namespace Vesk.App.Learning;

/// <summary>What a station of the study map shows besides its pick: the course's name, and its number once it is open.</summary>
public sealed class StationView : Component
{
    const float PopSeconds = 0.6f;
    const float PopFrom = 0.6f;

    public Text label = null!;
    public Node number = null!;

    /// <summary>Lies below the name at the station where the learner is.</summary>
    public Node here = null!;

    Vector2 restingScale;

    public bool IsOpen => number.Active;

    public void Show(string courseName, bool isOpen)
    {
        label.Value = courseName;
        number.Active = isOpen;
    }

    public void SetHere(bool isHere)
    {
        here.Active = isHere;
        label.Color = isHere ? Color.Rgb(0x1E2452) : Color.White;
    }

    public void Pop()
    {
        Node.Scale = restingScale * PopFrom;
        Node.TweenScale(restingScale, PopSeconds).Ease(Ease.OutBack);
    }

    protected override void OnCreate()
    {
        restingScale = Node.Scale;
        here.MoveToBack();
    }
}
