using Core.Economy;
using Core.Texts;
using DorvoBrumo.Ads;
using Engine.Loop;

namespace Core;

/// <summary>The one way in which a screen asks for a rewarded ad.</summary>
public sealed partial class UIController
{
    int m_rewardedRequests;

    /// <summary>
    /// Covers the screen, shows the ad, and takes the cover off again whatever happens. Completes when the cover begins to fade; the
    /// calling screen may have been closed by then. A player who gets no reward is told why.
    /// </summary>
    /// <param name="rewards">What the ad pays, for the reports.</param>
    /// <param name="onEarned">
    /// Pays the reward. Called at most once, at the moment in which it is earned: the player may leave while the cover is still up.
    /// </param>
    public async Promise WatchRewardedAdAsync(
        string placement, IReadOnlyCollection<Reward> rewards, Action onEarned, string? adAttemptId = null, string? gameGuid = null)
    {
        CountRewardedRequest(1);
        try
        {
            bool? earned = null;
            var ads = AppLovinMaxService.Instance;
            bool started =
                ads.ShowRewarded(OnAnswered, placement, adAttemptId, ResourceNames.AdRewardItemsJson(rewards), gameGuid);
            await Promise.WaitUntil(() => earned != null);

            // The cover stays a moment longer, so that the tap that closed the ad reaches no button.
            double answerAt = Time.SinceStart + FullScreenProgressHideDelay;
            await Promise.WaitUntil(() => Time.SinceStart >= answerAt);
            if (earned == false)
                ShowWarningText(
                    Loc.Get(!started ? "ads.none_ready" : ads.LastRewardedWasDisplayed ? "ads.closed_early" : "ads.failed"));

            void OnAnswered(bool isEarned)
            {
                if (earned != null) return;
                earned = isEarned;
                if (isEarned) onEarned();
            }
        }
        catch (Exception exception)
        {
            Log.Exception(exception, this);
        }
        finally
        {
            CountRewardedRequest(-1);
        }
    }

    /// <summary>
    /// For a tap on a video button that changes its screen only if a video will play. If none is ready, the player is told so.
    /// </summary>
    public bool RequireRewardedAd(string placement, string? adAttemptId = null)
    {
        var ads = AppLovinMaxService.Instance;
        if (ads.RewardedOrSubstituteReady) return true;
        ads.ReportRewardedNotReady(placement, adAttemptId);
        ShowWarningText(Loc.Get("ads.none_ready"));
        return false;
    }

    void CountRewardedRequest(int change)
    {
        m_rewardedRequests += change;
        FullScreenProgress.Show(m_rewardedRequests > 0);
    }
}
