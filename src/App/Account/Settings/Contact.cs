namespace Vesk.App.Account;

/// <summary>The contact field of the feedback form, whose placeholder says whether it must be filled in.</summary>
public sealed class Contact : Component
{
    Text? placeHolder;
    Color placeHolderColor;
    bool isRequired;

    public void SetIsRequired(bool isRequired)
    {
        this.isRequired = isRequired;
        if (placeHolder == null)
            return;
        placeHolder.Value = StrRes.GetText("300950") + StrRes.GetText(isRequired ? "000212" : "000214");
        placeHolder.Color = isRequired ? Node.Require<Text>("ContactLable").Color : placeHolderColor;
    }

    protected override void OnStart()
    {
        Node.Parent!.Require<Text>("Describe/InputField/Placeholder").Value = StrRes.GetText("300951");
        placeHolder = Node.Require<Text>("InputField/Placeholder");
        placeHolderColor = placeHolder.Color;
        SetIsRequired(isRequired);
    }
}
