namespace Vesk.App.Framework;

/// <summary>An answer piece of a listening game: it follows the pointer, and glides home when let go.</summary>
public abstract class Drag : Component, IPointerDownHandler, IPointerUpHandler, IDragHandler, IEndDragHandler
{
    const float AwayFromHome = 0.2f;
    const float ShareOfWayHome = 0.1f;

    public bool isCanMove;
    public int resultNum;
    public Text? childText;
    public Vector2 imgReduceScale = new(0.8f);
    public Vector2 imgNormalScale = Vector2.One;
    public AudioPlay? audioPlay;
    public Vector2 originPos;
    public Image thisImage = null!;
    public double pointerTime;
    public bool isEndDrag;

    public Node parentRTF => Node.Parent!;

    public virtual void OnPointerDown(PointerEvent e)
    {
        audioPlay?.Play();
        if (!isCanMove)
            return;
        isEndDrag = false;
        pointerTime = Clock.Time;
        Node.MoveToFront();
    }

    public virtual void OnDrag(PointerEvent e)
    {
        if (!isCanMove)
            return;
        Node.LocalPosition = e.PositionIn(parentRTF);
        if (Vector2.Distance(Node.AnchoredPosition, originPos) >= AwayFromHome)
            Node.Scale = imgReduceScale;
    }

    public virtual void OnPointerUp(PointerEvent e)
    {
        if (!isCanMove)
            return;
        if (Node.Scale.X < imgNormalScale.X)
            Node.Scale = imgNormalScale;
        isEndDrag = true;
    }

    /// <summary>Each game decides what a drop means.</summary>
    public abstract void OnEndDrag(PointerEvent e);

    public void ResetAchoredPosition() => Node.AnchoredPosition = originPos;

    public void SetActive(bool isActive) => Node.Active = isActive;

    public void ZoomScale() => audioPlay?.ZoomScale();

    public void DisableImage() => thisImage.Color = Color.White.WithAlpha(0);

    protected override void OnCreate()
    {
        originPos = Node.AnchoredPosition;
        audioPlay = Node.Get<AudioPlay>();
        thisImage = Node.Require<Image>();
        childText = Node.GetBelow<Text>();
    }

    protected override void Update()
    {
        if (isEndDrag)
            Node.AnchoredPosition = Vector2.Lerp(Node.AnchoredPosition, originPos, Clock.Share(ShareOfWayHome));
    }
}
