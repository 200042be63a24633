using Core.Gameplay;
using DorvoBrumo.Ads;
using Engine.Loop;

namespace Core.Options;

/// <summary>The switches of the ads, ads on demand, and dry runs of the decision on interstitials.</summary>
sealed class AdsOptions : DebugOptions
{
    const double AdTriggerLockSeconds = 2;

    double m_adTriggerLockUntil;

    /// <summary>The alternatives of the decision script, in the order of the service's file.</summary>
    public enum ScriptOverrideOption
    {
        None,
        Arm_A,
        Arm_B,
        Arm_C,
        Arm_D,
    }

    [Option("Ads", "CPM Engine Enabled", Sort = 1)]
    public bool CpmEngineEnabled { get => Ads.DebugCpmEngineEnabled; set => Ads.DebugCpmEngineEnabled = value; }

    [Option("Ads", "CPM Engine Variant (Restart)", Sort = 2)]
    public MaxCpmVariant CpmEngineVariant { get => Ads.DebugCpmVariant; set => Ads.DebugCpmVariant = value; }

    [Option("Ads")] public bool Ads_Enabled { get => Ads.AdsEnabled; set => Ads.AdsEnabled = value; }

    [Option("Ads")] public bool Banner_Enabled { get => Ads.DebugBannerForced; set => Ads.DebugBannerForced = value; }

    [Option("Ads")] public bool Rewarded_Enabled { get => Ads.DebugRewardedEnabled; set => Ads.DebugRewardedEnabled = value; }

    [Option("Ads")] public bool Fake_Rewarded_Ads { get => Ads.RewardedStubEnabled; set => Ads.RewardedStubEnabled = value; }

    [Option("Ads")]
    public CampaignOverrideOption Override_Campaign
    {
        get => SegmentationService.Instance.HasDebugOverride
            && Enum.TryParse(SegmentationService.Instance.UserCampaignType, ignoreCase: true, out CampaignOverrideOption option)
            ? option : CampaignOverrideOption.None;
        set
        {
            string segment = value == CampaignOverrideOption.None ? "" : value.ToString().ToLowerInvariant();
            SegmentationService.Instance.SetDebugSegmentOverride(segment);
        }
    }

    [Option("Ads")]
    public ScriptOverrideOption Override_Script
    {
        get => (ScriptOverrideOption)(Ads.DebugScriptOverrideIndex + 1) is var arm && Enum.IsDefined(arm) ? arm : default;
        set => Ads.DebugScriptOverrideIndex = (int)value - 1;
    }

    [Option("Ads")] public void Show_Interstitial() => Ads.DebugShowInterstitial();

    [Option("Ads")] public void Show_Rewarded() => Ads.DebugShowRewarded();

    [Option("Ads")] public void Show_Creative_Debugger() => Ads.DebugShowSdkDebugger();

    [Option("Ads")] public void Trigger_Win_Interstitial() => TryInterstitialDecision(won: true);

    [Option("Ads")] public void Trigger_Fail_Interstitial() => TryInterstitialDecision(won: false);

    [Option("Ads")] public string Last_Decision => Ads.LastInterstitialDecision;

    [Option("Ads")]
    public string Ads_Removed => Ads.AdsRemovedPermanently ? "PERMANENT"
        : Ads.AdsRemovedRemainingMs is > 0 and var left ? $"timed: {left / 60_000}m {left / 1000 % 60}s left" : "no";

    static AppLovinMaxService Ads => AppLovinMaxService.Instance;

    void TryInterstitialDecision(bool won)
    {
        if (Time.SinceStart < m_adTriggerLockUntil) return;
        var running = LevelController.Instance;
        var (level, difficulty) = running != null ? (running.Level, running.CurrentDifficulty) : (0, LevelDifficulty.Normal);
        if (Ads.DebugEvaluateInterstitial(level, difficulty, won)) m_adTriggerLockUntil = Time.SinceStart + AdTriggerLockSeconds;
    }
}
