using System.Globalization;

namespace Vesk.App.Framework;

/// <summary>Calls script functions for raw touches on rectangles of the screen, whatever controls lie there.</summary>
[Scriptable]
public sealed class AndroidEventManager : Component
{
    const string LogTag = "AndroidEvent";

    readonly List<RegisterClickItem> eventItems = [];
    float scaleCavans = 1;

    public enum RegisterItemType { ButtonOne = 0, ButtonTwo = 1, ButtonThree = 2, SlideOne = 3, SlideTwo = 4 }

    public RegisterItemType currentType { get; private set; }

    public static AndroidEventManager? GetInstance() => Stage.Current.Live<AndroidEventManager>();

    /// <param name="origin">The upper left corner, in canvas units from the upper left of the screen.</param>
    /// <param name="luaFunction">Gets the touch in pixels from the lower left. A slide target fires once in a touch.</param>
    public void RegisterEventOne(RegisterItemType type, Vector2 origin, float width, float height, Action<Vector2> luaFunction)
    {
        scaleCavans = Node.Parent!["Canvas"].Height / Stage.Screen.Height;
        Logger.Log(LogTag, $"origin = {origin}\nwidth = {width}\nheight = {height}\nscaleCavans = {scaleCavans}");
        currentType = type;
        var area = new Rect(origin.X, origin.Y, width, height);
        if (type != RegisterItemType.SlideTwo)
            eventItems.Add(new RegisterClickItem(area, type == RegisterItemType.SlideOne, luaFunction));
    }

    public void UnRegister() => eventItems.Clear();

    /// <param name="vec">"x,y" in pixels from the upper left.</param>
    public void ClickDown(string vec)
    {
        AppLog.Info("*********************点击触发");
        Logger.Log(LogTag, $"ClickDown:{vec}");
        Logger.Log(LogTag, $"ClickDown时间：{Clock.RealTime}");
        Hit(Parse(vec), slides: false);
    }

    public void Move(string vec) => Hit(Parse(vec), slides: true);

    public void ActionUp() => eventItems.ForEach(item => item.HasSent = false);

    // On a desktop the raw touches are those of the mouse and the touch screen.
    protected override void Update()
    {
        if (eventItems.Count == 0)
            return;
        foreach (var touch in Input.Current.Touches)
        {
            var vec = string.Create(CultureInfo.InvariantCulture, $"{touch.Position.X},{Stage.Screen.Height - touch.Position.Y}");
            if (touch.Phase == TouchPhase.Began)
                ClickDown(vec);
            else if (touch.Phase == TouchPhase.Moved)
                Move(vec);
            else if (touch.IsOver)
                ActionUp();
        }
    }

    static Vector2 Parse(string vec) => vec.Split(',') is [var x, var y]
        ? new Vector2(float.Parse(x, CultureInfo.InvariantCulture), float.Parse(y, CultureInfo.InvariantCulture))
        : throw new FormatException($"\"{vec}\" is no position.");

    void Hit(Vector2 pixel, bool slides)
    {
        foreach (var item in eventItems.FindAll(item => item.IsSlide == slides && item.Area.Contains(pixel * scaleCavans)))
        {
            if (item.HasSent)
                continue;
            item.HasSent = item.IsSlide;
            item.Function(pixel with { Y = Stage.Screen.Height - pixel.Y });
        }
    }

    sealed record RegisterClickItem(Rect Area, bool IsSlide, Action<Vector2> Function)
    {
        public bool HasSent { get; set; }
    }
}
