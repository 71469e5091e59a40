using Vesk.App.Guidance;

namespace Vesk.App.Store;

/// <summary>Says that nothing is charged or shipped here, and copies the id of the teaching assistant, who knows more.</summary>
public sealed class TeacherTip : Component
{
    /// <summary>The id of the sentence; {0} is the assistant's id.</summary>
    public string sentence = "302651";

    protected override void OnCreate()
    {
        var wechat = UserManager.Instance?.me?.wechat ?? "";
        Node.Require<Text>("Text").Value = StrRes.Format(sentence, wechat);
        Node["copyButton"].GetOrAdd<CopyTxtBtn>().init(wechat, Node.Require<Text>("TextId"), StrRes.GetText("000002"));
    }
}
