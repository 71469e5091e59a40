namespace Vesk.App.Account;

/// <summary>One row of the list of area codes.</summary>
public sealed class DropItem : Component
{
    /// <summary>The place of the row's entry in the whole list.</summary>
    public int order { get; private set; }

    public string areaSTR { get; private set; } = "";
    public string codeSTR { get; private set; } = "";

    TWDropNum tWDropNum => Node.GetAbove<TWDropNum>()!;
    Toggle itemToggle => Node.Require<Toggle>();

    public void SetItem(int order, string name, string code)
    {
        this.order = order;
        areaSTR = name;
        codeSTR = code;
        Node.Require<Text>("areaText").Value = name;
        Node.Require<Text>("codeText").Value = code;
        MarkIfChosen();
    }

    public void OnValueToggle(bool isOn)
    {
        if (!isOn)
            return;

        // A row shows other entries as the list moves, so it must not stay switched on.
        itemToggle.IsOn = false;
        tWDropNum.toggle.IsOn = false;
        tWDropNum.SetCodeValue(codeSTR);
    }

    protected override void OnCreate() => itemToggle.OnValueChanged.Add(OnValueToggle);

    protected override void OnEnable() => MarkIfChosen();

    void MarkIfChosen() => Node["Chosen"].Active = codeSTR == tWDropNum.GetCodeValue();
}
