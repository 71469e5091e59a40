namespace Vesk.App.Learning;

/// <summary>
/// For debugging: starts the lesson of the entry beside it, and masks the screen until the lesson has been reported.
/// </summary>
public sealed class FastPassBtn : VeskElement
{
    protected override void OnCreate()
    {
        if (UConfig.Config["DebugMode"] is { Exists: true, IsText: false, IsNumber: false, AsBool: false })
            Node.Active = false;
        else
            Node.GetOrAdd<Button>().OnClick.Add(Pass);
    }

    void Pass()
    {
        var playground = app.playgroundManager;
        var canvas = app.canvasManager;

        void onSendFinish(Json_progress reply) => Release();

        void Release()
        {
            playground.SendProgressEvent -= onSendFinish;
            playground.Abandoned -= Release;
            canvas.SetUIMask(false);
        }

        canvas.SetUIMask(true);
        playground.SendProgressEvent += onSendFinish;
        playground.Abandoned += Release;
        Node.Parent!["EntryItem"].Send("OnButtonClick");
    }
}
