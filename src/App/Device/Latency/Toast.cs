namespace Vesk.App.Device;

/// <summary>A text over everything that fades by itself and takes no taps.</summary>
public sealed class Toast : Component, IDrawScope
{
    const string TemplatePath = "Prefabs/UI/PopUpPanels/Toast";
    const float TimeShown = 3;
    const float FadeTime = 0.25f;
    const float Padding = 96;
    const float PaddingAbove = 44;
    const float Margin = 80;

    public Text message = null!;

    /// <summary>Replaces the toast that is showing.</summary>
    public static void Show(string text)
    {
        Stage.Current.Live<Toast>()?.Node.Destroy();
        if (Stage.Current.Live<CanvasManager>() is { } canvas)
            VeskResLoader.LoadAndInstantiate_Base(TemplatePath, canvas.canvasRtf).Require<Toast>().Present(text);
    }

    void Present(string text)
    {
        var group = Node.Require<CanvasGroup>();
        message.Value = text;
        var plate = Node["Plate"];
        plate.Width = Math.Min(message.PreferredWidth + Padding, Node.Width - Margin * 2);
        plate.Height = message.PreferredHeight + PaddingAbove;
        Node.Sequence()
            .Append(group.TweenAlpha(1, FadeTime))
            .AppendInterval(TimeShown)
            .Append(group.TweenAlpha(0, FadeTime))
            .OnComplete(Node.Destroy);
    }
}
