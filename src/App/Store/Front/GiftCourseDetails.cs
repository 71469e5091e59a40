/*
 * Shows the details of the chosen course packages and plays their films. Init loads the layout for
 * the grade, writes the figures of each package into it, has GiftTimeLimit add the terms and, on
 * the mainland, wires the film buttons. InitVideoEffect is started by the store's course tab and
 * animates the head of the sheet, which hangs under this node's parent. Play looks its film up in
 * the package that Init stored.
 */
using System.Collections;

namespace Vesk.App.Store;

/// <summary>What the chosen packages hold, with their films, and the sheet's head that invites to the film.</summary>
public sealed class GiftCourseDetails : VeskElement
{
    const float Swing = 2.3f;
    const float FilmButtonRoom = 92;

    Json_package packageData = new();
    string contextLogStr = "";
    /// <summary>
    /// Kept so that a restarted effect can stop the one before it.
    /// </summary>
    Routine? effect;

    static bool ShowsFilms => AppConst.IsRegion_CN && !GlobalData.IsUkulele && GlobalData.experiment["giftbagVideo"].AsBool;

    Node TopBgA => Node.Parent!["top/topBg_A"];

    Node VideoButton => TopBgA["videoBtn_universal"];

    public void Init(GiftCourseType grade, Json_package package)
    {
        packageData = package;
        // Any grade other than All and Intermediate gets the primary layout.
        var (layout, context) = grade switch
        {
            GiftCourseType.All => ("coursedetail2", "3sku-all"),
            GiftCourseType.Intermediate => ("coursedetail1", "1sku-intermediate"),
            _ => ("coursedetail0", "1sku-primary"),
        };
        contextLogStr = $"studyplanAndInstrument-{context}";
        // Comes before the texts, since the nodes searched for below are part of the layout it
        // loads.
        Place(layout);
        foreach (var product in package.products.Where(product => product.productType == "studyPlanOnly"))
        {
            // Primary becomes "primary" and leads to appendCoin_primary and courseSize_primary. A
            // layout without such a node is passed over.
            var name = $"{product.giftCourseType}".ToLowerInvariant();
            Node.Search($"appendCoin_{name}")?.Require<Text>().Value = $"{product.totalRewardAmountForDisplay}";
            Node.Search($"courseSize_{name}")?.Require<Text>().Value = StrRes.Format("995510", product.stations, product.lessons);
        }
        Node.GetAbove<GiftTimeLimit>()!.SetAllTimeLimitText();
        if (AppConst.IsRegion_CN)
            WireVideos(grade);
    }

    /// <summary>Lets the film's title and button come in, once for each catalogue.</summary>
    public void InitVideoEffect()
    {
        // The flag is cleared only at the end of the routine, so an effect that is cut short can
        // start again from the beginning.
        if (!TopBgA.Active || Node.GetAbove<GiftBagPanel>() is not { isFirstPlayVideoEffect: true } store)
            return;
        var title = TopBgA["titleMask"];
        var button = VideoButton;
        // Tweens left from an interrupted run would otherwise go on changing the starting pose set
        // below.
        title.KillTweens();
        button.KillTweens();
        // A pivot on the left edge and no width let the title unfold to the right.
        title.Pivot = new(0, 0.5f);
        title.Size = new(0, 66.1f);
        title.AnchoredPosition = new(-25.64f, -160.35f);
        title.Rotation = 0;
        button.Rotation = 0;
        button.Y = -153.3f;
        button.Require<CanvasGroup>().Alpha = 0;
        effect?.Stop();
        effect = StartRoutine(VideoEffectCor(store, title, button));
    }

    public void SendLog() =>
        new LogRequest("ClickPackagePurchasePanelBtn").set("action", "askForHelp").set("context", contextLogStr).send();

    protected override void OnCreate()
    {
        TopBgA.Active = ShowsFilms;
        Node.Parent!["top/topBg_B"].Active = !ShowsFilms;
    }

    /// <summary>
    /// The waits add up to 2.85 seconds: 1.75 for the title to open, 0.5 for its swing and 0.6 for
    /// the button's.
    /// </summary>
    static IEnumerator VideoEffectCor(GiftBagPanel store, Node title, Node button)
    {
        yield return Wait.Seconds(0.5);
        title.TweenSize(new(485, 66.1f), 1);
        // A quarter of a second longer than the tween, so the title has its full width before the
        // pivot moves.
        yield return Wait.Seconds(1.25);
        // The title now turns about its middle. Half of its width, 242.5, added to the old -25.64
        // gives 216.86, so it hardly moves sideways; the new height lifts it by 13.35 until the
        // tween brings it back to -160.35.
        title.Pivot = new(0.5f);
        title.AnchoredPosition = new(216.85f, -147);
        title.TweenRotation(-Swing, 0.15);
        yield return Wait.Seconds(0.15);
        title.TweenRotation(Swing, 0.15);
        yield return Wait.Seconds(0.05);
        title.TweenRotation(-Swing, 0.15);
        yield return Wait.Seconds(0.15);
        title.TweenRotation(0, 0.15);
        title.TweenY(-160.35f, 0.15);
        button.Require<CanvasGroup>().TweenAlpha(1, 0.15);
        yield return Wait.Seconds(0.15);
        button.TweenY(-147.64f, 0.15);
        foreach (var angle in new[] { -Swing, Swing, -Swing })
        {
            button.TweenRotation(angle, 0.15);
            yield return Wait.Seconds(0.15);
        }
        button.TweenRotation(0, 0.15);
        button.TweenY(-153.3f, 0.15);
        yield return Wait.Seconds(0.15);
        store.isFirstPlayVideoEffect = false;
    }

    void Place(string name)
    {
        var instrument = GlobalData.CurrentInstrument;
        var layout = ResLoader.LoadAndInstantiate_NoSetSizeDelta($"{instrument}/coursedetail/{name}", Node);
        var data = ResLoader.LoadABWithDependencies($"{instrument}/coursedetail/coursedetaildata".ToLowerInvariant())
            ?.Load<TextAsset>("coursedetaildata");
        // The height at which the details hang is read from the instrument's data asset, under
        // sizes, the layout's name and posY; only the horizontal place comes from the layout
        // itself.
        Node.AnchoredPosition = new(layout.X, JsonTree.Parse(data?.Text ?? "")["sizes"][name]["posY"].AsFloat);
        // A layout with film buttons is cut by their room when no films are shown: 1000 high
        // becomes 908. This node then takes that height.
        if (!ShowsFilms && layout.Search("videoBtn_primary") is not null)
            layout.Height -= FilmButtonRoom;
        Node.Height = layout.Height;
    }

    void WireVideos(GiftCourseType grade)
    {
        TopBgA.Active = true;
        // For a single grade the last argument is null, and Play then leaves out the clickSkuVideo
        // request.
        Wire(VideoButton, grade, "顶部", grade == GiftCourseType.All ? "-primaryIntermediate" : null);
        if (grade != GiftCourseType.All || !ShowsFilms)
            return;
        Wire(Node["videoBtn_primary"], GiftCourseType.Primary, "详情页的", "-primary");
        Wire(Node["videoBtn_intermediate"], GiftCourseType.Intermediate, "详情页的", "-intermediate");
    }

    /// <summary>
    /// The grade picks the film; place and logged serve the reports only.
    /// </summary>
    void Wire(Node node, GiftCourseType grade, string place, string? logged)
    {
        node.Active = true;
        var button = node.Require<Button>();
        button.OnClick.SafeAddListener(() => Play(grade, place, logged));
    }

    void Play(GiftCourseType grade, string place, string? logged)
    {
        // Looked up at the click, so the package stored last counts. Without a match no film
        // starts, yet the reports below still go out.
        var product = packageData.products.FindLast(each => each.giftCourseType == grade && each.productType == "studyPlanOnly");
        if (product is not null)
        {
            // The product holds only a file id, so the playable address is asked for first and the
            // film starts with the reply.
            new Http_videoWithProtectedURL { staticFileId = product.videoInfo.videoUrl }
                .Send(reply => app.PlayVideo(reply.protectedUrl));
        }
        if (logged is not null)
            new LogRequest("clickSkuVideo").set("target", GlobalData.CurrentInstrument + logged).send();
        var film = grade switch
        {
            GiftCourseType.Primary => "初级导购视频",
            GiftCourseType.Intermediate => "中级导购视频",
            _ => "初+中导购视频",
        };
        LogSender.Send_PurchaseLeads($"点击观看{film}");
        TallyoSender.Send_Event_Key_Value(TallyoEventID.PurchaseLeads, "Tab1_Course", $"点击视频-{place}{film}");
    }
}
