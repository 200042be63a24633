/*
 * Offers a rewarded video in exchange for balls and grants them once it has been watched.
 * RefreshRewardedContinue shows or hides the button and its count of uses; a click reports the
 * choice and, if an ad can be required, runs ContinueByAdAsync. That waits for the video, checks
 * that the same attempt still needs the balls, and only then takes a use and grants them.
 */
using Core.Economy;
using Core.Events;
using Core.Shop;
using Core.Shop.Data;
using DorvoBrumo.Ads;
using Engine.UI;
using Engine.UI.Widgets;
using Allowance = Core.Gameplay.UI.RewardedContinueAllowance;

namespace Core.Gameplay.UI;

/// <summary>Continuing for a rewarded video.</summary>
public sealed partial class AddMovesPopup
{
    const string AdPlacement = "addmoves_continue";

    [Authored] int m_rewardedMoveCount = 3;

    /// <summary>Without it this popup offers no video.</summary>
    [Authored] Button? m_rewardedContinueButton;

    [Authored] Text? m_rewardedUsesText;
    [Authored] SceneObject? m_rewardedUnlimitedRoot;
    [Authored] SceneObject? m_rewardedLimitedRoot;
    [Authored] LocalizedText? m_rewardedRewardText;

    bool m_rewardedInProgress;

    static int RewardedContinueLevel => LevelController.Instance != null ? LevelController.Instance.Level : 0;

    bool IsRewardedContinueShown => m_rewardedContinueButton != null && m_rewardedContinueButton.Owner.ActiveSelf;

    public static void DebugConsumeRewardedContinueUse() => Allowance.DebugConsume();

    public static void DebugResetRewardedContinueUses() => Allowance.DebugReset();

    /// <summary>
    /// The feature must be on and unlocked at this level, and the ad service must have rewarded
    /// videos enabled. Unless uses are unlimited, one must be left; an unknown number (null) counts
    /// as none.
    /// </summary>
    public static bool ShouldOfferRewardedContinue() =>
        AddMovesRewardedFeature.Enabled && AddMovesRewardedFeature.IsUnlockedAt(RewardedContinueLevel)
        && AppLovinMaxService.Instance.RewardedEnabled
        && (AddMovesRewardedFeature.Unlimited || Allowance.UsesLeft > 0);

    /// <summary>
    /// Gives for example usesLeft=2/3; -1 stands for an unknown number.
    /// </summary>
    static string DescribeAllowance(string name) =>
        AddMovesRewardedFeature.Unlimited ? "unlimited" : $"{name}={Allowance.UsesLeft ?? -1}/{Allowance.MaxUses}";

    /// <summary>
    /// Both are needed: the session shows that it is still the same attempt, the state that it
    /// still lacks balls.
    /// </summary>
    static bool AttemptWaits(string? sessionId) =>
        LevelController.SessionId == sessionId
        && LevelController.Instance != null && LevelController.Instance.State == AttemptState.OutOfMoves;

    void RefreshRewardedContinue()
    {
        if (m_rewardedContinueButton == null) return;
        bool offered = ShouldOfferRewardedContinue(), unlimited = AddMovesRewardedFeature.Unlimited;
        if (m_rewardedRewardText != null) m_rewardedRewardText.SetVariable(AmountVariable, m_rewardedMoveCount);
        m_rewardedContinueButton.Owner.SetActive(offered);
        Log.Message(
            $"[AddMoves] Rewarded continue on {Owner.Name}: offered={offered} (enabled={AddMovesRewardedFeature.Enabled}, "
            + $"level={RewardedContinueLevel}/unlock={AddMovesRewardedFeature.UnlockLevel}, {DescribeAllowance("usesLeft")})");
        if (!offered) return;

        if (m_rewardedUnlimitedRoot != null) m_rewardedUnlimitedRoot.SetActive(unlimited);
        if (m_rewardedLimitedRoot != null) m_rewardedLimitedRoot.SetActive(!unlimited);
        if (m_rewardedUsesText == null) return;
        m_rewardedUsesText.Owner.SetActive(!unlimited);
        if (!unlimited) m_rewardedUsesText.Value = $"{Allowance.UsesLeft}/{Allowance.MaxUses}";
    }

    void OnRewardedContinueClicked()
    {
        if (!TakesChoices) return;
        ReportClick(PlayOnDecision.ContinueRewarded);
        if (UIController.Instance!.RequireRewardedAd(AdPlacement)) RunGuarded(ContinueByAdAsync);
    }

    async Promise ContinueByAdAsync()
    {
        // Remembered before the wait, because the attempt may end or be replaced while the video
        // runs.
        string? sessionId = LevelController.SessionId;
        m_rewardedInProgress = true;
        var moves = new Reward(GameResourceType.Moves, m_rewardedMoveCount);
        bool earned = false;

        // The balls belong to the attempt, which goes on only when the cover is gone.
        await UIController.Instance!.WatchRewardedAdAsync(AdPlacement, [moves], () => earned = true);
        m_rewardedInProgress = false;
        // Leaving here costs no use and grants nothing, whether the video was not finished, the
        // popup was resolved meanwhile or the attempt has moved on.
        if (!earned || m_resolved || !AttemptWaits(sessionId)) return;

        // Taken before the event and the log below, which both report the uses left afterwards.
        Allowance.Consume();
        // Records the ad as the reason for closing before Close runs.
        Resolve(EgoShowing.CloseContinueAd);
        LevelController.GrantBonusMoves(m_rewardedMoveCount, "rewarded", PaymentMethod.Ad);
        Service.EventManager.SendEvent(new MovesPurchasedEvent(m_rewardedMoveCount, MovesGrantSource.Rewarded)
        {
            RewardedUsesLeftAfter = Allowance.UsesLeftForAnalytics,
        });
        Log.Message($"[AddMoves] Rewarded continue: granted=+{m_rewardedMoveCount}, {DescribeAllowance("usesLeftAfter")}");
        ResetWarnings();
        Close();
    }
}
