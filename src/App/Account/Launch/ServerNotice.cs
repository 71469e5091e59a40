namespace Vesk.App.Account;

/// <summary>Tells what has happened to the stored progress, until somebody has read it.</summary>
static class ServerNotice
{
    public static void ShowNext() =>
        HttpRequest.Get("standIn/listNotices")
            .setOnResponse(reply =>
            {
                if (reply["payload"]["notices"].FirstOrDefault() is { } notice)
                    Show(notice["_id"].Text, notice["text"].Text);
            })
            .setOnError(_ => { })
            .setOnNetError(() => { })
            .send();

    static void Show(string id, string text) => MessageBox.Instance.Show()
        .Set(text, StrRes.GetText(MessageBox.GotItText), MessageBoxPanel.Style.Blue)
        .SetRightButtonAction(() =>
            HttpRequest.Post("standIn/readNotice").set("noticeId", id).setOnResponse(_ => ShowNext()).send());
}
