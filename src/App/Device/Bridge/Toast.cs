namespace Vesk.App.Device;

/// <summary>A text over everything that fades by itself. It takes no taps, unless it leads somewhere.</summary>
public sealed class Toast : Component, IDrawScope
{
    const string TemplatePath = "Prefabs/UI/PopUpPanels/Toast";
    const float TimeShown = 3;
    const float FadeTime = 0.25f;
    const float Padding = 96;
    const float PaddingAbove = 44;

    /// <summary>What stays free at its two sides together.</summary>
    public float margins;

    public Text message = null!;

    /// <summary>Replaces the toast that is showing.</summary>
    public static void Show(string text, Action? onTap = null)
    {
        Hide();
        // On upright screens the buttons stand below, and it goes beside the back button.
        var template = Stage.Current.Screen.UprightWidth is null ? TemplatePath : TemplatePath + "Upright";
        if (Stage.Current.Live<CanvasManager>() is { } canvas)
            VeskResLoader.LoadAndInstantiate_Base(template, canvas.canvasRtf).Require<Toast>().Present(text, onTap);
    }

    public static void Hide() => Stage.Current.Live<Toast>()?.Node.Destroy();

    void Present(string text, Action? onTap)
    {
        var group = Node.Require<CanvasGroup>();
        message.Value = text;
        var plate = Node["Plate"];
        plate.Width = Math.Min(message.PreferredWidth + Padding, Node.Width - margins);
        plate.Height = message.PreferredHeight + PaddingAbove;
        if (onTap is not null)
        {
            plate.Require<Image>().CatchesPointer = true;
            plate.Require<Button>().OnClick.Add(onTap);
        }
        Node.Sequence()
            .Append(group.TweenAlpha(1, FadeTime))
            .AppendInterval(TimeShown)
            .Append(group.TweenAlpha(0, FadeTime))
            .OnComplete(Node.Destroy);
    }
}
