namespace Vesk.App.Guidance;

/// <summary>Makes a button copy the assistant's id, or any other text, and say so in a label.</summary>
public sealed class CopyTxtBtn : Component
{
    public string txt2Copy = "";
    public Text? Label;
    public string copiedTxt = "";

    public void init(string txt2Copy, string copiedTxt)
    {
        this.txt2Copy = txt2Copy;
        this.copiedTxt = copiedTxt;
    }

    public void init(string txt2Copy, Text Label, string copiedTxt)
    {
        this.Label = Label;
        init(txt2Copy, copiedTxt);
    }

    public void onClick()
    {
        Funnels.Send(TallyoKey.Teacher, TeacherHelp.CopyFunnel);
        AndroidAgent.CopyToClipboard(txt2Copy);
        Label?.Value = copiedTxt;
    }

    protected override void OnCreate() => Node.Require<Button>().OnClick.Add(onClick);
}
