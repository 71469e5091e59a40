/*
 * Opens and closes the pop-up with the assistant's id and registers where the learner came from.
 * BeginFunnels and NoteEntry attach the source to keys that the panel and its copy button report
 * on later, so they belong before Show.
 */
namespace Vesk.App.Guidance;

/// <summary>The pop-up of song and tuner with the teaching assistant's id, and the funnels that tell what led there.</summary>
public static class TeacherHelp
{
    public const string OpenFunnel = "打开老师弹窗";
    public const string CopyFunnel = "老师弹窗里复制ID";

    const string PopUpName = "__helpPanel(Clone)";

    public static void Show(Node screen)
    {
        // Without a user the id is empty, and the pop-up opens all the same.
        var wechat = UserManager.Instance?.me?.wechat ?? "";
        var popUp = VeskResLoader.LoadAndInstantiate_Base("Prefabs/UI/Practice/__helpPanel", screen);
        // Close finds the pop-up by this name.
        popUp.Name = PopUpName;
        popUp.Require<Text>("content/id").Value = wechat;
        popUp.Require<Button>("closeBtn").OnClick.Add(popUp.Destroy);
        popUp.Require<CopyTxtBtn>("_cpwxIDBtn").init(wechat, StrRes.GetText("000002"));
    }

    public static void Close(Node screen) => screen.Find(PopUpName)?.Destroy();

    public static void BeginFunnels(string source)
    {
        Funnels.Begin(TallyoKey.Teacher, OpenFunnel, ("source", source));
        Funnels.Begin(TallyoKey.Teacher, CopyFunnel, ("source", source));
    }

    public static void NoteEntry(string source)
    {
        foreach (var key in new[] { TallyoKey.TeacherEntry, TallyoKey.TeacherClick })
            TallyoInfo.GetInstance().AddTallyoInfo(key, "source", "source", source);
    }
}
