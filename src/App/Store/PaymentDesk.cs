using System.Collections;

namespace Vesk.App.Store;

/// <summary>
/// Hears how each payment ends, however late, and tells every open screen. Whoever is no longer at the till, or has closed the
/// app meanwhile, reads it wherever they are.
/// </summary>
public sealed class PaymentDesk : VeskElement
{
    protected override void OnCreate() => Listen<ReportAnsweredMessage>(answer =>
    {
        if (TestTill.IsPayment(answer))
            StartRoutine(Tell(answer));
    });

    IEnumerator Tell(ReportAnsweredMessage answer)
    {
        // What the last run has left is often answered before its learner is signed in again.
        while (!app.userManager.IsSignedIn || app.canvasManager.ReturnTopPanel() is null or LoginPanel)
            yield return null;
        if (answer.UserId != ServerInterface.getUserId())
            yield break;

        if (answer.IsTaken)
            _ = new PurchaseMessage();
        if (answer.IsAwaited)
            yield break;
        if (answer.IsTaken)
            Toast.Show(StrRes.GetText(TestTill.PaidText));
        else
            ServerInterface.DefaultOnError(answer.Reply);
    }
}
