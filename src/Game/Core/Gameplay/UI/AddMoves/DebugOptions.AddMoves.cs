/*
 * Puts switches and readouts for rewarded videos, and for continuing a level by video, under the
 * Ads options. The settable properties write straight through to the running ad service, while the
 * others read or call static members of the add-moves code, so nothing is stored here.
 */
using Core.Gameplay.UI;
using DorvoBrumo.Ads;

namespace Core.Options;

/// <summary>Rewarded videos, and going on for one.</summary>
public sealed partial class DebugOptions
{
    [Option("Ads")]
    public bool Rewarded_Enabled
    {
        get => AppLovinMaxService.Instance.DebugRewardedEnabled;
        set => AppLovinMaxService.Instance.DebugRewardedEnabled = value;
    }

    [Option("Ads")]
    public bool Fake_Rewarded_Ads
    {
        get => AppLovinMaxService.Instance.RewardedStubEnabled;
        set => AppLovinMaxService.Instance.RewardedStubEnabled = value;
    }

    [Option("Ads")] public bool AddMoves_Rewarded_Enabled => AddMovesRewardedFeature.Enabled;

    [Option("Ads")] public bool AddMoves_Rewarded_Unlimited => AddMovesRewardedFeature.Unlimited;

    [Option("Ads")] public int AddMoves_Rewarded_Unlock_Level => AddMovesRewardedFeature.UnlockLevel;

    [Option("Ads")] public void Use_Rewarded_Continue() => AddMovesPopup.DebugConsumeRewardedContinueUse();

    [Option("Ads")] public void Reset_Rewarded_Continue_Uses() => AddMovesPopup.DebugResetRewardedContinueUses();
}
