using Lua;

namespace Vesk.App.Framework;

/// <summary>A panel whose behaviour is the script module that is named like its object.</summary>
public class LuaPanel : Panel
{
    const string Registry = "__LuaPanels";

    LuaTable? script;
    int id;

    /// <summary>The object that the module made for this panel.</summary>
    public LuaTable? Script => script;

    static LuaEnv Env => LuaUtils.GetLuaEnv();

    static LuaTable Panels
    {
        get
        {
            if (!Env.Global[Registry].TryRead<LuaTable>(out var panels))
                Env.Global[Registry] = panels = new LuaTable();
            return panels;
        }
    }

    /// <summary>Makes the script object, unless it exists. After a failure the next opening tries again.</summary>
    public void InitPanelForLua()
    {
        if (script != null)
            return;
        var tableName = Node.Name.Replace("(Clone)", "").Trim();
        var panels = Panels;
        id = Stage.Shared<PanelIds>().Next++;
        var module = LuaUtils.Require(tableName);
        if (!Env.Call(Env.Index(module, "new")).FirstOrDefault().TryRead<LuaTable>(out var made))
            throw new ScriptException($"{tableName}.new() returned no table.");
        made["transform"] = made["gameObject"] = Env.ToLua(Node);
        made["panel"] = Env.ToLua(this);
        panels[id] = script = made;
    }

    public override void OnOpen() => OnOpenForLua();

    public override void OnClose() => OnCloseForLua();

    public override void OnFrozen()
    {
        base.OnFrozen();
        OnFrozenForLua();
    }

    public override void OnResume()
    {
        base.OnResume();
        OnResumeForLua();
    }

    public override void OnBoxOpened() => CallHook("OnBoxOpened");

    public void OnOpenForLua()
    {
        InitPanelForLua();
        CallHook("OnOpen");
    }

    public void OnFrozenForLua() => CallHook("OnFrozen");

    public void OnResumeForLua() => CallHook("OnResume");

    /// <summary>The script object is dropped even when its own OnClose fails or is missing.</summary>
    public void OnCloseForLua()
    {
        if (script == null)
            return;
        try
        {
            if (!CallHook("OnClose"))
                throw new ScriptException($"The script of {Node.Name} has no OnClose.");
        }
        finally
        {
            DropScript();
        }
    }

    /// <summary>Calls a method of the script object: "Refresh", or with an argument list of its own, "InitTheme()".</summary>
    public void CallLuaPanelFunc(string funcName) =>
        Env.DoString($"{Registry}[{id}]:{funcName}{(funcName.Contains('(') ? "" : "()")}");

    /// <summary>Calls a method of the script object with values; false when it has no such method.</summary>
    public bool CallHook(string name, params object?[] arguments)
    {
        if (script == null || Env.Index(script, name) is not { Type: not LuaValueType.Nil } method)
            return false;
        Env.Call(method, [script, .. arguments]);
        return true;
    }

    // Before the package is read there is nothing to make the script object from; the first opening does it then.
    protected override void OnCreate()
    {
        if (LuaUtils.HasScripts)
            InitPanelForLua();
        Listen<PurchaseMessage>(_ => CallHook("OnPurchase"));
    }

    protected override void OnDestroy() => DropScript();

    protected override void Leave()
    {
        if (!CallHook("Leave"))
            base.Leave();
    }

    void DropScript()
    {
        if (script != null && LuaUtils.instance != null)
            Panels[id] = LuaValue.Nil;
        script = null;
    }

    sealed class PanelIds
    {
        public int Next;
    }
}
