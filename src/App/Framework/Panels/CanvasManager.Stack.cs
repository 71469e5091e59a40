namespace Vesk.App.Framework;

// Opening and closing panels. Each operation is complete when its call returns.
public sealed partial class CanvasManager
{
    const string NoSuchPanelText = "998190";
    const int HistoryLength = 10;
    const float UnloadDelay = 0.5f;

    /// <summary>The bottom panel that the last switch closed.</summary>
    public VeskPanel lastSwitchPanel;

    readonly List<Panel> panelStack = [];
    readonly Queue<VeskPanel> routeHistoryQueue = new();

    public static void RouteHistoryAdd(VeskPanel panel)
    {
        var history = instance.routeHistoryQueue;
        if (history.Count == HistoryLength)
            history.Dequeue();
        history.Enqueue(panel);
    }

    /// <summary>The exact name of a panel as its id.</summary>
    public static VeskPanel toEnum(string n) => Enum.IsDefined(typeof(VeskPanel), n)
        ? Enum.Parse<VeskPanel>(n)
        : throw new ArgumentException($"There is no panel \"{n}\".");

    [Scriptable]
    public bool RouteHistoryContanins(VeskPanel panel) => routeHistoryQueue.Contains(panel);

    public int GetPanelCount() => panelStack.Count;

    public Panel? ReturnTopPanel() => ReturnPanel(0);

    /// <summary>The panel that many places below the top.</summary>
    [Scriptable]
    public Panel? ReturnPanel(int index) => panelStack.ElementAtOrDefault(panelStack.Count - 1 - index);

    [Scriptable]
    public bool CheckTopPanel(VeskPanel panelTag) => ReturnTopPanel()?.panelTag == panelTag;

    [Scriptable]
    public bool Contains(VeskPanel panelTag) => panelStack.Exists(panel => panel.panelTag == panelTag);

    /// <summary>Whether the second panel from the bottom is of exactly that class.</summary>
    [Scriptable]
    public bool CheckLastPanel(Type t) => panelStack is [_, var second, ..] && second.GetType() == t;

    public bool GetIsEqualsLastPanelByTag(VeskPanel t) => lastSwitchPanel == t;

    /// <summary>Whether any view has such a component, on the stack or not.</summary>
    public bool isOpenningPanel(Type type) => mainViews.Children.Any(view => view.Get(type) != null);

    /// <summary>Forgets the panels without closing or destroying them.</summary>
    [Scriptable]
    public void CleanPanelStack() => panelStack.Clear();

    /// <summary>Freezes the top panel and opens another one over it.</summary>
    [Scriptable]
    public void PushPanel(VeskPanel targetPanel)
    {
        AppLog.Info($"当前panelStack：{panelStack.Count}");
        if (CanOpen(targetPanel))
            Open(targetPanel, ReturnTopPanel()?.panelTag, Grow());
    }

    /// <summary>Opens a panel that the learner hasn't asked for; false, and nothing is said, when it has no template.</summary>
    [Scriptable]
    public bool OfferPanel(VeskPanel targetPanel)
    {
        if (VeskResLoader.HasPanel(targetPanel.ToString()))
            PushPanel(targetPanel);
        return CheckTopPanel(targetPanel);
    }

    /// <summary>Closes the top panel, if it is that one, and resumes the one below.</summary>
    [Scriptable]
    public void PopPanel(VeskPanel targetPanel)
    {
        if (!CheckTopPanel(targetPanel))
            return;
        var closing = panelStack[^1];
        var below = ReturnPanel(1);
        if (below != null)
            Withdraw(closing);
        if (Close(closing) && below != null && below == ReturnTopPanel())
            Stage.Guard(below.OnResume, below.Node);
        delayUnload();
    }

    /// <summary>Closes a panel wherever it lies on the stack, and resumes none.</summary>
    public void Discard(Panel panel) => Close(panel);

    /// <summary>Closes the top panel and opens it anew, which switching to it would not.</summary>
    [Scriptable]
    public void ReopenTopPanel()
    {
        if (ReturnTopPanel() is not { } top)
            return;
        Close(top);
        Open(top.panelTag, top.cameFrom, place: null);
    }

    /// <summary>Closes all panels, resuming none, and opens one.</summary>
    [Scriptable]
    public void SwitchPanel(VeskPanel targetPanel) => SwitchPanel(targetPanel, null);

    /// <param name="whenClosed">Runs after the old panels have closed, and before the new one opens.</param>
    public void SwitchPanel(VeskPanel targetPanel, Action? whenClosed)
    {
        Logger.Log("launch", $"SwitchPanel():{targetPanel}");
        if (CheckTopPanel(targetPanel) || !CanOpen(targetPanel))
            return;
        var old = ReturnTopPanel();
        var place = Grow();
        if (place == null && old != null && old.cameFrom == targetPanel)
            Withdraw(old);
        while (ReturnTopPanel() is { } top)
        {
            lastSwitchPanel = top.panelTag;
            Close(top);
        }
        whenClosed?.Invoke();
        After(UnloadDelay, delayUnload);
        Open(targetPanel, old?.panelTag, place);
    }

    /// <summary>Releases the pictures and sounds that nothing refers to any longer.</summary>
    public void delayUnload() => GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);

    // A panel without template leaves the screen as it is. Only a learner who asked for it is told.
    bool CanOpen(VeskPanel panel)
    {
        if (VeskResLoader.HasPanel(panel.ToString()))
            return true;
        AppLog.Warn($"There is no template for {panel}.");
        if (panel != VeskPanel.NullPanel && FollowsTap)
            MessageBox.Tell(NoSuchPanelText);
        return false;
    }

    void Open(VeskPanel tag, VeskPanel? from, Rect? place)
    {
        if (Push(tag, () => VeskResLoader.LoadAndInstantiatePanel(tag.ToString(), mainViews), record: true) is { } panel)
        {
            panel.cameFrom = from;
            panel.grownFrom = place;
        }
    }

    Panel? Push(VeskPanel tag, Func<Node> instantiate, bool record)
    {
        ForgetTap();
        var below = ReturnTopPanel();
        if (below != null)
            Stage.Guard(below.OnFrozen, below.Node);
        Node? view = null;
        Stage.Guard(() => view = instantiate(), mainViews);
        view?.Send($"InitOn{GlobalData.CurrentInstrument}");
        if (view?.Get<Panel>() is not { } panel)
        {
            AppLog.Error($"The template of {tag} gave no panel.");
            view?.Destroy();
            below?.OnResume();
            return null;
        }
        view.Name = tag.ToString();
        view.LocalPosition = Vector2.Zero;
        view.SetScale(1);
        panel.panelTag = tag;
        if (record)
            RouteHistoryAdd(tag);
        panelStack.Add(panel);
        panel.OnOpen();
        return panel;
    }

    // A panel is still on top while it closes. If it pops itself or switches from there, it isn't closed a second time,
    // and if it fails, it goes all the same.
    bool Close(Panel panel)
    {
        if (!panel.IsClosing)
        {
            panel.IsClosing = true;
            Stage.Guard(panel.OnClose, panel.Node);
        }
        panel.Node.Destroy();
        return panelStack.Remove(panel);
    }
}
