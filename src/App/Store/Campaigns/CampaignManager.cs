/*
 * Decides when two offers to new learners are due, and carries them out for the current user. The
 * share reward leaves its condition to the caller, while the survey's action checks its own before
 * it opens the form. Both actions change the local user at once and then send a request to the
 * server.
 */
using Vesk.App.Guidance;
using Vesk.App.Learning;

namespace Vesk.App.Store;

/// <summary>Two campaigns for new learners: coins for a first share, and a survey.</summary>
public sealed class CampaignManager : VeskElement
{
    public int _20180501_SharePromote_pickCoinAmount = 10;
    public int _20180501_Survey_pickCoinAmount = 20;

    public bool IsMeet_20180501SharePromote()
    {
        var hasNeverShared = GuideManager.IsPending("firstshare");
        AppLog.Info($"firstshare is pending: {hasNeverShared}");
        var playground = app.playgroundManager;
        return hasNeverShared
            && (playground.IsMatch(MapName.GuitarStudyMap, 0, 1) || playground.IsMatch(MapName.UkuleleStudyMap, 0, 1));
    }

    /// <summary>The coins are there at once, and go again if the server refuses them.</summary>
    public void Redeem_20180501SharePromote()
    {
        if (app.userManager.me is not { } user)
            return;
        user.PickCoin += _20180501_SharePromote_pickCoinAmount;
        user.is20180501SharePromote = true;
        var request = new Http_AddTransactionByCampaign { userId = user.id, campaignName = "20180501SharePromotion" };
        // Takes back what was added: a balance of 30 shows 40 and returns to 30. The field is read
        // again here, so it must not change in between.
        request.SetHttpErrorHandle(_ => user.PickCoin -= _20180501_SharePromote_pickCoinAmount);
        request.Send();
    }

    /// <summary>
    /// Without a current user the pattern fails as well, so no survey is due.
    /// </summary>
    public bool IsMeet_20180501Survey() =>
        app.playgroundManager.IsMatch(MapName.GuitarStudyMap, 1, 2) && app.playgroundManager.GetLessonState()?.IsPassed == true
        && app.userManager.me is { is20180501Survey: false };

    public void Check_20180501Survey()
    {
        if (!IsMeet_20180501Survey() || app.userManager.me is not { } user)
            return;
        LoadHelper.GetGameObjectInstance("Course/Questionnaire", app.canvasManager.canvasRtf);
        // Set without waiting for the server, so that the next check fails and the survey doesn't
        // open twice.
        user.is20180501Survey = true;
        new Http_AddOneFlagToUser { userId = user.id, flagType = "20180501Survey", payload = "true" }.Send();
    }
}
