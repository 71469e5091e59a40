using System.Collections;

namespace Vesk.App.Account;

/// <summary>Tells a visitor what binding an account is good for.</summary>
public sealed class VisitorModePointOutPanel : Panel
{
    const float RevealDelay = 0.3f;

    public float bgAlphaStart;

    Image bg = null!;
    float bgAlphaEnd;

    public static VisitorModePointOutPanel? GetInstance() => Stage.Current.Live<VisitorModePointOutPanel>();

    public override void OnOpen() => StartRoutine(Reveal());

    public override void OnClose()
    {
    }

    /// <summary>Says instead that the payment app is missing.</summary>
    public void SetZhifubaoHint() =>
        Node.Require<Text>("content").Value = StrRes.Format("401101", UserManager.Instance!.me!.wechat);

    protected override void OnCreate()
    {
        Node.Require<Button>("close").OnClick.Add(() =>
        {
            AudioManager.Instance.PlaySFXOnClickFunItem();
            PopMe();
        });

        bg = Node.Require<Image>();
        bgAlphaEnd = bg.Color.A;
    }

    IEnumerator Reveal()
    {
        bg.Color = bg.Color.WithAlpha(bgAlphaStart);
        Node.HideAllChildren();
        yield return Wait.Seconds(RevealDelay);

        bg.Color = bg.Color.WithAlpha(bgAlphaEnd);
        foreach (var child in Node.Children)
            child.Active = true;
    }
}
