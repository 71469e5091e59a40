using Vesk.App.Practice;
using Vesk.App.Start;
using Vesk.App.Tuner;

namespace Vesk.App.Guidance;

// The question to a learner who has never tuned: is the instrument at hand?
public sealed partial class NewMoviePanel
{
    const string ToTuner = "点击“抱好了，去调音”";
    const string NoInstrument = "点击“我还没有乐器”";
    const string ChoiceFunnel = "导航询问页面做出选择";
    const float ShakeRadius = 10;
    const float ShakeStep = 5;

    static string FunnelSource => $"第一首歌-{Funnels.Grade}";

    static void SetProgressTunerGuide(bool isTuner)
    {
        if (!isTuner)
            GuideManager.SetTunerNewMovie();
        if (!GuideManager.GetTallyoGuideNewMovieSelect())
            return;

        // The analytics know this answer with a narrow comma.
        var answer = isTuner ? "点击“抱好了,去调音”" : NoInstrument;
        Funnels.Begin(TallyoKey.Guide, ChoiceFunnel, ("type", answer), ("source", FunnelSource));
        Funnels.Send(TallyoKey.Guide, ChoiceFunnel);
        GuideManager.SetTallyoGuideNewMovieSelect();
    }

    static void OnClickTunerBottonTallyoLog()
    {
        GuideFunnel.LeadToTuner(ToTuner);
        SongGuideFunnels.Begin(TunerPanel.SkipStep);
    }

    static void GoToTuner()
    {
        LoadingImage.isIgnoreMovie = TunerPanel.needProgressGuide = true;
        AudioManager.Instance.PlaySFXOnClickFunItem();
        OnClickTunerBottonTallyoLog();
        CanvasManager.instance.SwitchPanel(VeskPanel.TunerPanel);
        TallyoSender.Send_Entry(TallyoEventID.Tuner, ToTuner);
        TallyoSender.Send_Click(TallyoEventID.Guide, ToTuner);
        SetProgressTunerGuide(true);
    }

    void InitGuide()
    {
        GuideFunnel.IntroQuestion.Report(FunnelSource);
        Node["Guide"].Active = Node["GuideButton"].Active = Node[$"MusicSheet/{instrument}"].Active = true;
        Node.Require<Image>("Background/Staple").Color = themeColor;
        Node.Require<Text>("Title/Text").Value = StrRes.Format("302303", GlobalData.CurrentInstrumentName);
        OfferChoice("TunerButton", StrRes.GetText("302304"), GoToTuner);
        OfferChoice("NoGuitarButton", StrRes.Format("302305", GlobalData.CurrentInstrumentName), DontHaveGuitarHandler);
    }

    void OfferChoice(string name, string label, Action choose)
    {
        var button = Node.Require<Button>($"GuideButton/{name}");
        var face = button.Node["Face"];
        face.Require<Text>("Text").Value = label;
        button.OnClick.Add(choose);
        DoButtonShake(face, face.AnchoredPosition);
    }

    void DoButtonShake(Node face, Vector2 origin)
    {
        var step = (2 * new Vector2(Stage.Random.NextSingle(), Stage.Random.NextSingle()) - Vector2.One) * ShakeStep;
        var target = face.AnchoredPosition + step;
        face.TweenAnchored(Vector2.Distance(origin, target) > ShakeRadius ? origin : target, 16 * frame)
            .OnComplete(() => DoButtonShake(face, origin));
    }

    void DontHaveGuitarHandler()
    {
        TallyoSender.Send_Click(TallyoEventID.Guide, NoInstrument);
        AudioManager.Instance.PlaySFXOnClickFunItem();
        GuideManager.SetPractice();
        SetProgressTunerGuide(false);
        PracticeManager.GetInstance()?.Guides.OnlyListen();
        InstrumentOffer.Open();
        Destroy();
    }
}
