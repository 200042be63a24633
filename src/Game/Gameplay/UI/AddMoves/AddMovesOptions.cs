using Core.Gameplay.UI;

namespace Core.Options;

/// <summary>Options for continuing for a rewarded video.</summary>
sealed class AddMovesOptions : DebugOptions
{
    [Option("Ads")] public bool AddMoves_Rewarded_Enabled => AddMovesRewardedFeature.Enabled;

    [Option("Ads")] public bool AddMoves_Rewarded_Unlimited => AddMovesRewardedFeature.Unlimited;

    [Option("Ads")] public int AddMoves_Rewarded_Unlock_Level => AddMovesRewardedFeature.UnlockLevel;

    [Option("Ads")] public void Use_Rewarded_Continue() => AddMovesPopup.DebugConsumeRewardedContinueUse();

    [Option("Ads")] public void Reset_Rewarded_Continue_Uses() => AddMovesPopup.DebugResetRewardedContinueUses();
}
