namespace Vesk.App.Worlds;

/// <summary>Where operators type the date whose song book they want to see.</summary>
public sealed class TestSongbookWidget : Component
{
    protected override void OnCreate()
    {
        Node.Require<InputField>().OnEndEdit.Add(InputFieldEnd);
        ShowDate();
    }

    void InputFieldEnd(string dateTime)
    {
        GlobalData.testSongbookDateTime = dateTime;
        ShowDate();
    }

    void ShowDate() => Node.Require<Text>("outputText").Value = $"当前设置时间为：{GlobalData.testSongbookDateTime}";
}
