namespace Vesk.App.Practice;

/// <summary>The still line at which notes are played; it dips under each one.</summary>
public sealed class TimeLine : VeskMono
{
    const float heightOffest = 15;

    readonly Pulse dip = new();
    Vector2 originPos;

    protected override void OnCreate()
    {
        originPos = Node.AnchoredPosition;
        var view = Node.GetAbove<TablatureViewController>()!;
        Listen<HitMsg>(_ => dip.Start(view));
    }

    protected override void Update()
    {
        dip.Step(Clock.DeltaTime);
        Node.Y = originPos.Y - heightOffest * dip.Share;
    }
}
