namespace Vesk.App.Framework;

/// <summary>A screen on the panel stack. It is created, told its instrument, opened, and then started.</summary>
public abstract class Panel : VeskElement, IDrawScope
{
    const string NewDayText = "998804";

    // The panels are named by their classes as text, since most of them are far above this layer.
    static readonly (string Panel, string Context)[] EventContexts =
    [
        ("TopPanel", "首页通用导航"), ("StudyMapPanel", "学习世界地图通用导航"),
        ("PracticeMapPanel", "练习世界地图通用导航"), ("SongBookMapPanel", "演奏世界地图通用导航"),
    ];

    static readonly (string Panel, string Context)[] PlainContexts =
        [("TopPanel", "Home"), ("StudyMapPanel", "Study"), ("PracticeMapPanel", "Practice"), ("PlayMapPanel", "Perform")];

    [Scriptable]
    public VeskPanel panelTag;

    /// <summary>Another panel lies on top of this one.</summary>
    [Scriptable]
    public bool isFrozen;

    /// <summary>The panel from which this one was opened, and the place on it from which it grew.</summary>
    internal VeskPanel? cameFrom;
    internal Rect? grownFrom;

    internal bool IsClosing { get; set; }

    /// <summary>Reports a tap on a button of the menu bar, with the screen on which it happened.</summary>
    public static void LogGlobalButton(TallyoEventID eventID, string buttonName)
    {
        if (LogNavigation(EventContexts, buttonName) is { } context)
            TallyoSender.Send_Click(eventID, $"{context}-{buttonName}");
    }

    public static void LogGlobalButton(string buttonName)
    {
        if (LogNavigation(PlainContexts, buttonName) is { } context)
            TallyoSender.Send_Click($"ClickGlobalNavBtn-{buttonName}-{context}");
    }

    public abstract void OnOpen();

    /// <summary>The panel is popped or switched away; its object is destroyed right after.</summary>
    public abstract void OnClose();

    public virtual void OnFrozen() => isFrozen = true;

    public virtual void OnResume() => isFrozen = false;

    /// <summary>A box covers this panel. What plays here waits, and goes on by a tap only.</summary>
    public virtual void OnBoxOpened()
    {
    }

    [Scriptable]
    public void PopMe() => app.canvasManager.PopPanel(panelTag);

    /// <summary>
    /// Asks for what this screen can't do without. When it can't be had, the usual box says why, and the screen closes.
    /// </summary>
    public void Need<S>(HttpOperate<S> request, Action<S> onReply) where S : class, new() => request.Send(reply =>
    {
        if (!IsDestroyed)
            onReply(reply);
    }, CloseEmpty);

    /// <summary>The same for a request that has no endpoint class.</summary>
    [Scriptable]
    public void Need(HttpRequest request, Action<JsonTree> onReply) => request.enableMask(true)
        .setOnResponse(reply =>
        {
            if (!IsDestroyed)
                onReply(reply);
        })
        .setOnFailure(CloseEmpty)
        .send();

    /// <summary>Closes this screen. One that lies on no other leads home.</summary>
    protected virtual void Leave()
    {
        if (app.canvasManager.ReturnTopPanel() != this)
            app.canvasManager.Discard(this);
        else if (app.canvasManager.GetPanelCount() == 1)
            app.canvasManager.SwitchPanel(VeskPanel.TopPanel);
        else
            PopMe();
    }

    /// <summary>What this screen shows is that of a day, so it opens anew with the next one.</summary>
    protected void FollowTheDay()
    {
        var day = Clock.Now.Date;
        Listen<NewDayMessage>(_ =>
        {
            if (!app.canvasManager.CheckTopPanel(panelTag))
                return;
            PopMe();
            app.canvasManager.PushPanel(panelTag);

            // Whoever has flown west is back in the day before.
            if (Clock.Now.Date > day)
                Toast.Show(StrRes.GetText(NewDayText));
        });
    }

    protected override void OnStart() => TallyoSender.Send_OpenPanel(panelTag.ToString());

    static string? LogNavigation((string Panel, string Context)[] contexts, string buttonName)
    {
        var open = CanvasManager.instance.mainViews.Children.Select(view => view.Get<Panel>()?.GetType().Name).ToList();
        if (Array.Find(contexts, entry => open.Contains(entry.Panel)).Context is not { } context)
            return null;
        new LogRequest("ClickGlobalNavBtn").set("target", buttonName).set("context", context).send();
        Logger.Log("logrequest", $"btnName:{buttonName} from:{context}");
        return context;
    }

    void CloseEmpty()
    {
        if (!IsDestroyed)
            Leave();
    }
}
