using System.Collections;

namespace Vesk.App.Account;

/// <summary>The dialog that holds the launch for an offline notice or a new version, and downloads that version.</summary>
public sealed class CheckVersion : VeskElement
{
    const string PackageName = "/tavoApp.apk";
    const string NotDownloadedText = "990923";

    /// <summary>The bar is full at this share of the transfer.</summary>
    const float FullAt = 0.9f;

    public LoginPanel loginPanel = null!;
    public Text messageText = null!;
    public Node offLineGo = null!;
    public Node hintGo = null!;
    public Slider progressSlider = null!;
    public Text hintText = null!;
    public Node commonBgGo = null!;
    public Node existUrlGo = null!;
    public Node webpageLink = null!;
    public Node roleTrans = null!;
    public Node zhuangshiGo = null!;

    Node Title => Node["bg/Hint/HintText"];

    public void ShowDescription(string message, bool enableQuitBtn)
    {
        messageText.Value = message;
        offLineGo.Active = enableQuitBtn;
        Title.Require<Text>().Value = StrRes.GetText(enableQuitBtn ? "990922" : "990911");
    }

    /// <summary>Shows the way to the page that says more, if there is one.</summary>
    public void OfferWebpage(string address)
    {
        webpageLink.Active = address.Length > 0;
        existUrlGo.Require<Text>("Address").Value = address;
    }

    /// <summary>Opens that page, whose address also stays in view.</summary>
    public void ShowWebView()
    {
        Stage.Get<IUrlOpener>().Open(existUrlGo.Require<Text>("Address").Value);
        existUrlGo.Active = true;
        commonBgGo.Active = Title.Active = messageText.Node.Active = webpageLink.Active = false;
    }

    public void NoUpdateVersion() => loginPanel.OnAppUpdateFinished();

    public void Quit() => Stage.Quit();

    public void UpdateVersion()
    {
        ShowProgress(true);
        if (loginPanel.downloadLink.Length == 0)
            loginPanel.OnAppUpdateFinished();
        else
            StartRoutine(Download());
    }

    IEnumerator Download()
    {
        hintText.Value = StrRes.GetText("301706");
        var web = WebRequest.Get(loginPanel.downloadLink);
        while (!web.IsDone)
        {
            progressSlider.Value = web.Progress / FullAt;
            yield return null;
        }

        if (!web.Succeeded || web.Bytes.Length == 0)
        {
            Fail(NotDownloadedText);
            yield break;
        }

        progressSlider.Value = 1;
        hintText.Value = StrRes.GetText("301719");
        var path = UConfig.DataFolder + PackageName;
        var saving = Stage.Background(() => Save(path, web.Bytes));
        yield return saving;
        if (saving.Error is not null)
        {
            Fail(Disk.NotSavedText);
            yield break;
        }

        AndroidAgent.Install(path);
        hintText.Value = StrRes.Format("994011", Path.GetFileName(path));
        progressSlider.Node.Active = false;
        offLineGo.Active = true;
    }

    static string Save(string path, byte[] package)
    {
        AtomicFile.Write(path, package);
        return path;
    }

    /// <summary>Brings the buttons back for another try.</summary>
    void Fail(string textId)
    {
        ShowProgress(false);
        hintText.Value = StrRes.GetText(textId);
    }

    void ShowProgress(bool show)
    {
        hintGo.Active = !show;
        progressSlider.Node.Active = show;
    }
}
