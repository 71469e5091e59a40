namespace Vesk.App.Account;

/// <summary>The box that shows the chosen area code and opens the list of all others.</summary>
public sealed class TWDropNum : Component
{
    const string StoredCode = "LocalCode";

    public Toggle toggle => Node.Require<Toggle>();

    Text codeText => Node.Require<Text>("_code");

    public string GetCodeValue() => codeText.Value;

    public void SetCodeValue(string codeStr)
    {
        codeText.Value = codeStr;
        StoredSettings.SetString(StoredCode, codeStr);
    }

    public void OnValueClick(bool isOn)
    {
        Node["dropContr"].Active = isOn;
        Node["Arrow"].Rotation = isOn ? 180 : 0;
    }

    protected override void OnCreate()
    {
        toggle.OnValueChanged.Add(OnValueClick);
        codeText.Value = (StoredSettings.GetString(StoredCode, ""), AppConst.Region) switch
        {
            ({ Length: > 0 } chosen, _) => chosen,
            (_, VeskRegion.TW) => "+886",
            (_, VeskRegion.HK) => "+852",
            _ => codeText.Value,
        };
    }
}
