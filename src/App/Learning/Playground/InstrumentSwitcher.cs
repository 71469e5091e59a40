using Vesk.App.Guidance;
using Vesk.App.Worlds;

namespace Vesk.App.Learning;

/// <summary>Changes the learner's instrument and grade in two steps: the choice, then the way into the new worlds.</summary>
[Scriptable]
public static class InstrumentSwitcher
{
    static VeskApplication App => VeskApplication.instance;

    /// <param name="courseGrade"><see cref="CourseGrade.Null"/> means the one last chosen for that instrument.</param>
    public static void SelectInstrument(Instrument instrument, CourseGrade courseGrade)
    {
        GlobalData.isSwitchedInstrument = instrument != GlobalData.CurrentInstrument;
        App.playgroundManager.ResetCourseIdx();
        App.userManager.plan.needRefresh = true;
        GlobalData.CurrentInstrument = instrument;
        GlobalData.CurrentCourseGrade =
            courseGrade == CourseGrade.Null ? CourseGradeUtility.GetUserLevel(instrument) : courseGrade;
        GlobalData.WritePrefs();
        PracticeMapPanel.ResetLastClosePos();
    }

    /// <summary>A name that is none of an instrument or a grade changes nothing.</summary>
    public static void SelectInstrumentForLua(string instrument, string courseGrade)
    {
        var gradeName = courseGrade == "" ? nameof(CourseGrade.Null) : courseGrade;
        if (Enum.IsDefined(typeof(Instrument), instrument) && Enum.IsDefined(typeof(CourseGrade), gradeName))
            SelectInstrument(Enum.Parse<Instrument>(instrument), Enum.Parse<CourseGrade>(gradeName));
        else
            AppLog.Error($"There is no course \"{instrument}\" of the grade \"{courseGrade}\".");
    }

    /// <param name="handleProfilePanel">The call comes from the profile page, which is then stopped and closed.</param>
    public static void SwitchInstrument(bool handleProfilePanel)
    {
        var canvas = App.canvasManager;
        var profile = handleProfilePanel && canvas.CheckTopPanel(VeskPanel.ProfilePanel) ? canvas.ReturnTopPanel() : null;
        if (GlobalData.IsMusicality)
        {
            profile?.StopAllRoutines();
            GlobalData.isOpenFromWidgets = true;
            LuaUtils.CallGlobal("LoadMusicalityMapData");
        }
        else if (!GlobalData.isSwitchedInstrument && App.playgroundManager.MapsInstrument == GlobalData.CurrentInstrument)
        {
            canvas.ProfileSwitchToTargetPanel();
        }
        else
        {
            App.playgroundManager.LoadAllMap(EnterWorlds);
        }
    }

    // Either way the panels are switched, which closes the profile page.
    static void EnterWorlds()
    {
        if (GuideManager.IsPending(NavigationProgressDefine.flow1))
        {
            App.guideManager.GuideItem.Maps.TopPanelFlowGuide();
            return;
        }
        GlobalData.isSwitchedInstrument = false;
        App.canvasManager.SwitchPanel(VeskPanel.TopPanel);
    }
}
