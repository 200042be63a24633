using Core.Economy;
using DorvoBrumo.Ads;
using Engine.Logging;

namespace Core;

/// <summary>The one way in which a screen asks for a rewarded ad.</summary>
public sealed partial class UIController
{
    int m_rewardedRequests;

    /// <summary>
    /// Covers the screen, shows the ad, and takes the cover off again whatever happens. The answer comes exactly once, also
    /// when the screen that asked has been closed: pay the reward first, and only then look whether the screen is still there.
    /// </summary>
    /// <param name="reward">What the ad pays, for the reports. The caller grants it.</param>
    /// <returns>Whether the player earned the reward.</returns>
    public Promise<bool> WatchRewardedAdAsync(
        string placement, Reward reward, string? adAttemptId = null, string? gameGuid = null) =>
        WatchRewardedAdAsync(placement, [reward], adAttemptId, gameGuid);

    /// <inheritdoc cref="WatchRewardedAdAsync(string, Reward, string?, string?)"/>
    public async Promise<bool> WatchRewardedAdAsync(
        string placement, IReadOnlyCollection<Reward> rewards, string? adAttemptId = null, string? gameGuid = null)
    {
        if (!AppLovinMaxService.HasInstance) return false;
        CountRewardedRequest(1);
        try
        {
            bool? earned = null;
            AppLovinMaxService.Instance.ShowRewarded(
                result => earned ??= result, placement, adAttemptId, ResourceNames.AdRewardItemsJson(rewards), gameGuid);
            await Promise.WaitUntil(() => earned != null);

            // The cover stays a moment longer, so that the tap that closed the ad reaches no button.
            float answerAt = TimeUtility.RealtimeSinceStartup + FullScreenProgressHideDelay;
            await Promise.WaitUntil(() => TimeUtility.RealtimeSinceStartup >= answerAt);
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

    void CountRewardedRequest(int change)
    {
        m_rewardedRequests += change;
        FullScreenProgress.Show(m_rewardedRequests > 0);
    }
}
