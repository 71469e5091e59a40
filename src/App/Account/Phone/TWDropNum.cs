namespace Vesk.App.Account;

/// <summary>The box that shows the chosen area code and opens the list of all others.</summary>
public sealed class TWDropNum : Component, ISelectHandler
{
    public const string Mainland = "+86";

    const string NoSuchNumberText = "990943";
    const string StoredCode = "LocalCode";
    const string ForeignCode = "ForeignCode";

    /// <summary>The mainland offers other codes only where a number with one has signed in.</summary>
    public static bool IsOffered => AppConst.IsTraditional || StoredSettings.HasKey(ForeignCode);

    public Signal OnCodeChosen { get; } = new();

    public Toggle toggle => Node.Require<Toggle>();

    Text codeText => Node.Require<Text>("_code");

    public string GetCodeValue() => codeText.Value;

    public void SetCodeValue(string codeStr)
    {
        codeText.Value = codeStr;
        StoredSettings.SetString(StoredCode, codeStr);
        OnCodeChosen.Raise(this);
    }

    /// <summary>Offers the code again to whoever signs in next, in any region.</summary>
    public void RememberCode()
    {
        SetCodeValue(GetCodeValue());
        if (GetCodeValue() != Mainland)
            StoredSettings.SetString(ForeignCode, GetCodeValue());
    }

    /// <summary>Says that the number can't exist with this code.</summary>
    public void Doubt() => Toast.Show(StrRes.Format(NoSuchNumberText, GetCodeValue()));

    public void Close() => toggle.IsOn = false;

    public void OnSelect()
    {
    }

    /// <summary>A press beside the list, or a field that takes the focus, closes it.</summary>
    public void OnDeselect() => Close();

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
