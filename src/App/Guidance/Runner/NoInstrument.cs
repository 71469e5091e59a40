using System.Collections;
using Vesk.App.Practice;
using Vesk.App.Social;

namespace Vesk.App.Guidance;

/// <summary>Asks a learner who plays nothing in the first song what to do instead.</summary>
public sealed class NoInstrument : GuidePart
{
    const float SilenceSeconds = 60;

    // The microphone also hears the sounds with which the bird comes in.
    const float EntrySeconds = 10;

    public void AskLater(PracticeManager practiceManager) => Runner.RestartRoutine(AskForInstrument(practiceManager));

    /// <summary>A note was played after all.</summary>
    public void Withdraw() => Runner.guideHint.Node.Active = false;

    public void DontHaveGuitarHandler(PracticeManager practiceManager)
    {
        new LogRequest("reactToIfGuitarOwner").set("target", "false").send();
        TallyoSender.Send_Click("reactToIfGuitarOwner-false");
        if (AppConst.IsRegion_CN)
        {
            var shop = StrRes.GetText(GlobalData.IsGuitar ? "301931" : "301932");
            Runner.guideHint.ShowMusicalityHint(StrRes.GetText("301929"), StrRes.GetText("301930"), shop)
                .SetButtons(GoToMusicality, null, () => GoToInstruments(practiceManager));
        }
        else
        {
            Runner.guideHint.ShowGiftHint(StrRes.Format("301919", GlobalData.CurrentInstrumentName), StrRes.GetText("301402"))
                .SetRightButton(() => AnswerPrompt(practiceManager, plays: true));
        }
    }

    // Whoever has neither been heard nor tapped a single note after both hints probably has nothing to play on.
    IEnumerator AskForInstrument(PracticeManager practiceManager)
    {
        yield return Wait.Seconds(SilenceSeconds);
        if (Runner.guidanceTip.Silence > SilenceSeconds - EntrySeconds && Runner.Notes.recordOrder == 0
            && !practiceManager.IsDestroyed && practiceManager.state == E_States.Empty
            && app.canvasManager.CheckTopPanel(VeskPanel.PracticePanel))
        {
            DontHaveGuitarHandler(practiceManager);
        }
    }

    void AnswerPrompt(PracticeManager practiceManager, bool plays)
    {
        app.audioManager.PlaySFXOnClickFunItem();
        Withdraw();
        practiceManager.Guides.OnlyListen();
        practiceManager.playToggle.SetValue(plays);
    }

    void GoToMusicality()
    {
        if (GuideManager.IsPending(NavigationProgressDefine.showMusicality))
        {
            ProfilePanel.hasGuide = true;
            GuideManager.MarkDone(NavigationProgressDefine.showMusicality);
        }
        Withdraw();
        GuideItem.SendGuideLog("PracticePop-3-1");

        // Once the song's screen has gone, the note guide ends the runner.
        app.canvasManager.SwitchPanel(VeskPanel.ProfilePanel);
    }

    void GoToInstruments(PracticeManager practiceManager)
    {
        AnswerPrompt(practiceManager, plays: false);
        GuideManager.MarkDone(NavigationProgressDefine.practiceshowgift);
        GuideItem.SendGuideLog("PracticePop-3-2");
        InstrumentOffer.Open();
        practiceManager.Buttons.CheckGiftBagShow();
    }
}
