using Core.Economy;
using Core.Texts;
using DorvoBrumo.Ads;
using Engine.Logging;

namespace Core;

/// <summary>The one way in which a screen asks for a rewarded ad.</summary>
public sealed partial class UIController
{
    int m_rewardedRequests;

    /// <summary>
    /// Covers the screen, shows the ad, and takes the cover off again whatever happens. The answer comes exactly once, even if
    /// the calling screen has been closed: pay the reward first, and only then check whether the screen is still there. A player
    /// who gets no reward is told why.
    /// </summary>
    /// <param name="reward">What the ad pays, for the reports. The caller grants it.</param>
    /// <returns>Whether the player earned the reward.</returns>
    public Promise<bool> WatchRewardedAdAsync(
        string placement, Reward reward, string? adAttemptId = null, string? gameGuid = null) =>
        WatchRewardedAdAsync(placement, [reward], adAttemptId, gameGuid);

    /// <inheritdoc cref="WatchRewardedAdAsync(string, Reward, string?, string?)"/>
    /// <param name="onEarned">Called as soon as the reward is earned, while the cover is still up.</param>
    public async Promise<bool> WatchRewardedAdAsync(
        string placement, IReadOnlyCollection<Reward> rewards, string? adAttemptId = null, string? gameGuid = null,
        Action? onEarned = null)
    {
        if (!AppLovinMaxService.HasInstance) return false;
        CountRewardedRequest(1);
        try
        {
            bool? earned = null;
            var ads = AppLovinMaxService.Instance;
            bool started = ads.ShowRewarded(
                result => earned ??= result, placement, adAttemptId, ResourceNames.AdRewardItemsJson(rewards), gameGuid);
            await Promise.WaitUntil(() => earned != null);
            if (earned == true) onEarned?.Invoke();

            // The cover stays a moment longer, so that the tap that closed the ad reaches no button.
            float answerAt = TimeUtility.RealtimeSinceStartup + FullScreenProgressHideDelay;
            await Promise.WaitUntil(() => TimeUtility.RealtimeSinceStartup >= answerAt);
            if (earned == false)
                ShowWarningText(
                    Loc.Get(!started ? "ads.none_ready" : ads.LastRewardedWasDisplayed ? "ads.closed_early" : "ads.failed"));
            return earned == true;
        }
        catch (Exception exception)
        {
            EngineLog.Exception(exception, this);
            return false;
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
