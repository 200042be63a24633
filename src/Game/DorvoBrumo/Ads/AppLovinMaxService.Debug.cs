/*
 * Holds the switches and trial calls of the options panel. The switches that go through
 * Preferences last beyond the run, while the script override, the campaign override and the forced
 * banner are forgotten with it. DebugEvaluateInterstitial asks the same rules as a real request,
 * and the two show calls enter the normal show path without asking the decision script.
 */
using Engine.Device;
using Foundation.JS;

namespace DorvoBrumo.Ads;

/// <summary>What the options panel can switch and try.</summary>
public sealed partial class AppLovinMaxService
{
    const string AdsEnabledKey = "admin_ads_enabled";
    const string AdminCpmEngineKey = "admin_cpm_engine_enabled";
    const string AdminCpmVariantKey = "admin_cpm_engine_variant";
    const string RewardedStubKey = "admin_rewarded_stub";

    [Authored] List<JSAsset> m_debugDecisionVariants = [];

    /// <summary>In the order of <see cref="MaxCpmVariant"/>.</summary>
    [Authored] List<JSAsset> m_debugAdmonEcpmVariants = [];

    /// <summary>
    /// Filled by LoadAdminSettings only, so a variant chosen later doesn't reach the running
    /// engine. It stays null if no variant was ever stored.
    /// </summary>
    JSAsset? m_debugAdmonEcpmScriptAtLaunch;

    /// <summary>Interstitials and the banner.</summary>
    public bool AdsEnabled
    {
        // A missing entry counts as 1, so ads are on until someone switches them off.
        get => Preferences.GetInt(AdsEnabledKey, 1) == 1;
        set
        {
            SavePreference(AdsEnabledKey, value ? 1 : 0);
            SwitchBanner(value);
        }
    }

    public bool DebugBannerForced
    {
        get;
        // The field is assigned before SwitchBanner runs, so code called from there already reads
        // the new value.
        set => SwitchBanner(field = value);
    }

    public bool DebugRewardedEnabled { get; set; } = true;

    /// <summary>A simulated ad takes the place of the network's.</summary>
    public bool RewardedStubEnabled
    {
        get => Preferences.GetInt(RewardedStubKey) == 1;
        set => SavePreference(RewardedStubKey, value ? 1 : 0);
    }

    public bool IsRewardedStubActive => RewardedStubEnabled;

    /// <summary>Whether the floor script is used. A running engine keeps its setting.</summary>
    public bool DebugCpmEngineEnabled
    {
        // A stored choice wins over the remote setting. If the setting is false and nothing is
        // stored, the default is 0 and the result false; once true has been set here, the stored 1
        // counts whatever the setting says.
        get => Preferences.GetInt(AdminCpmEngineKey, CpmConfigOr("max_cpm_engine_enabled", true) ? 1 : 0) == 1;
        set => SavePreference(AdminCpmEngineKey, value ? 1 : 0);
    }

    /// <summary>Takes effect at the next start.</summary>
    public MaxCpmVariant DebugCpmVariant
    {
        // Known is applied on reading as well, because a stored number may not match a variant of
        // this build; it then becomes A.
        get => Known((MaxCpmVariant)Preferences.GetInt(AdminCpmVariantKey));
        set => SavePreference(AdminCpmVariantKey, (int)Known(value));
    }

    /// <summary>The alternative that replaces the decision script; -1 for none.</summary>
    public int DebugScriptOverrideIndex
    {
        get;
        set
        {
            // With two alternatives, 0 and 1 are kept, while 2 or -5 becomes -1. The selected
            // script is dropped afterwards, so that the next decision chooses anew.
            field = value >= 0 && value < m_debugDecisionVariants.Count ? value : -1;
            m_decisionScriptRuntime?.InvalidateSelection();
        }
    } = -1;

    public string DebugScriptOverrideName => DebugDecisionVariant is var script && script != null ? script.Name : "none";

    /// <summary>The scripts see it in place of the campaign that the install came from.</summary>
    public string DebugCampaignOverride { get; set => field = value ?? ""; } = "";

    /// <summary>
    /// The setter keeps the index inside the list or at -1, so the sign is the only thing to check.
    /// </summary>
    JSAsset? DebugDecisionVariant => DebugScriptOverrideIndex < 0 ? null : m_debugDecisionVariants[DebugScriptOverrideIndex];

    /// <summary>A dry run of the decision: nothing is shown or reported.</summary>
    public bool DebugEvaluateInterstitial(int level, LevelDifficulty difficulty, bool won)
    {
        // Leaves m_interIds and m_precheckLevel alone, unlike DecideInterstitial, so a trial
        // doesn't spoil a pre-check that waits for its show. The evaluation itself is real: it can
        // recover a stale show or retire a script that throws.
        var occasion = new Occasion(level, difficulty, won ? LevelCompleted : LevelFailed);
        string? reason = EvaluateInterstitial(occasion);
        NoteDecision(reason == null ? "WOULD SHOW (dry-run)" : "BLOCK " + reason, occasion);
        return reason == null;
    }

    public void DebugShowInterstitial()
    {
        if (m_interstitialClosedCallback != null) Log.Warning("[AppLovinMaxService] Interstitial already in flight.");
        else if (TryTakeInterstitial() is not { } unit) Log.Warning("[AppLovinMaxService] Interstitial not ready.");
        else
        {
            // This show uses ids of its own and follows no decision, so an earlier pre-check is
            // dropped and the next decision gets fresh ids.
            m_precheckLevel = null;
            ShowInterstitial(new(NewAdAttemptId(), AdText.Interstitial, DebugPlacement, CurrentGameGuid(), unit), 0, null, default);
        }
    }

    public void DebugShowRewarded()
    {
        if (RewardedReady) ShowRewarded(null, DebugPlacement);
        else Log.Warning("[AppLovinMaxService] Rewarded not ready.");
    }

    public void DebugShowSdkDebugger() => Sdk?.ShowDebugger();

    static MaxCpmVariant Known(MaxCpmVariant variant) => Enum.IsDefined(variant) ? variant : MaxCpmVariant.A;

    void LoadAdminSettings()
    {
        // Only a stored choice replaces the script. A variant without an entry in the list gives
        // null, just as if none had been chosen.
        if (Preferences.Has(AdminCpmVariantKey))
            m_debugAdmonEcpmScriptAtLaunch = m_debugAdmonEcpmVariants.ElementAtOrDefault((int)DebugCpmVariant);
    }

    void SwitchBanner(bool isOn)
    {
        if (isOn) ShowBanner();
        else HideBanner();
    }
}
