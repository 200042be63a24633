using Engine.Device;

namespace DorvoBrumo.Ads;

/// <summary>Ads that the player chooses to watch for a reward. Without an ad network only the simulated one is ever ready.</summary>
public sealed partial class AppLovinMaxService
{
    const string RewardedStubKey = "admin_rewarded_stub";

    public bool DebugRewardedEnabled { get; set; } = true;

    /// <summary>Whether screens show their buttons for rewarded ads.</summary>
    public bool RewardedEnabled => DebugRewardedEnabled;

    /// <summary>A simulated ad takes the place of the network's.</summary>
    public bool RewardedStubEnabled
    {
        get => Preferences.GetInt(RewardedStubKey) == 1;
        set
        {
            Preferences.SetInt(RewardedStubKey, value ? 1 : 0);
            Preferences.Save();
        }
    }

    public bool RewardedReady => RewardedStubEnabled;

    public bool RewardedOrSubstituteReady => RewardedReady;

    /// <summary>Screens ask <c>UIController.WatchRewardedAdAsync</c>, which covers them meanwhile.</summary>
    /// <param name="onComplete">Runs exactly once, with whether the reward was earned.</param>
    /// <returns>False if no ad started; the callback has then run already.</returns>
    public bool ShowRewarded(
        Action<bool>? onComplete, string? placement,
        string? adAttemptId = null, string? rewardItemsJson = null, string? gameGuid = null)
    {
        if (!RewardedReady)
        {
            onComplete?.Invoke(false);
            return false;
        }

        CompleteSimulatedAsync(onComplete).Forget();
        return true;
    }

    static async Promise CompleteSimulatedAsync(Action<bool>? onComplete)
    {
        await Promise.NextFrame();
        onComplete?.Invoke(true);
    }
}
