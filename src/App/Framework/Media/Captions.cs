using System.Collections;
using Vesk.Protocol;

namespace Vesk.App.Framework;

/// <summary>Draws a video's words in the learner's script: the teacher's line below, and labels at their places.</summary>
public sealed class Captions : Component
{
    const float LinePadding = 96;
    const float LineBottom = 40;
    const float ControlsHeight = 118;

    public VideoPlayer player = null!;

    /// <summary>Is scaled to cover the picture, so that everything in it is placed in the picture's terms.</summary>
    public Node picture = null!;
    public Node line = null!;
    public Text label = null!;

    /// <summary>While these are seen, the line stands above them.</summary>
    public CanvasGroup? controls;

    readonly List<Caption> lines = [];
    readonly List<(Caption Caption, Node View)> labels = [];
    Text lineText = null!;
    string? url;

    sealed record Caption(double From, double To, string Text)
    {
        public bool Covers(double time) => From <= time && time < To;
    }

    protected override void OnCreate() => lineText = line.Require<Text>("Text");

    // Hiding ends the loading routine, so the captions are asked for anew.
    protected override void OnEnable() => url = null;

    protected override void LateUpdate()
    {
        if (url != player.Url)
            Reload();
        var fit = Node.Size / picture.Size;
        picture.Scale = new Vector2(Math.Min(fit.X, fit.Y));

        var time = player.IsPrepared ? player.ShownTime : double.NaN;
        foreach (var (caption, view) in labels)
            view.Active = caption.Covers(time);
        ShowLine(time);
    }

    void ShowLine(double time)
    {
        Caption? current = null;
        foreach (var caption in lines)
            current = caption.Covers(time) ? caption : current;
        line.Active = current != null;
        if (current == null)
            return;
        lineText.Value = current.Text;
        line.Size = line.Size with { X = lineText.PreferredWidth + LinePadding };
        line.AnchoredPosition = new Vector2(0, LineBottom + ControlsHeight * (controls?.Alpha ?? 0));
    }

    void Reload()
    {
        url = player.Url;
        lines.Clear();
        labels.ForEach(shown => shown.View.Destroy());
        labels.Clear();
        if (url is { Length: > 0 } && url.EndsWith(".mp4", StringComparison.Ordinal))
            StartRoutine(Load(url));
    }

    /// <summary>The captions lie beside the video; one that has none simply plays without.</summary>
    IEnumerator Load(string video)
    {
        var web = WebRequest.Get(Path.ChangeExtension(video, "json"));
        yield return web;
        if (web.Error != null || video != url)
            yield break;
        foreach (var entry in web.Json["captions"])
        {
            var words = entry[AppConst.IsRegion_CN ? "simplified" : "traditional"].Text;
            var caption = new Caption(entry["from"].AsDouble, entry["to"].AsDouble,
                AppConst.IsRegion_HK ? HongKong.Wording(words) : words);
            if (entry.Has("size"))
                labels.Add((caption, MakeLabel(caption.Text, entry)));
            else
                lines.Add(caption);
        }
    }

    Node MakeLabel(string words, JsonTree place)
    {
        var view = label.Node.Clone();
        view.AnchoredPosition = new Vector2(place["x"].AsFloat - 0.5f, 0.5f - place["y"].AsFloat) * picture.Size;
        var text = view.Require<Text>();
        text.Value = words;
        text.FontSize = (int)(place["size"].AsFloat * picture.Size.Y);
        return view;
    }
}
