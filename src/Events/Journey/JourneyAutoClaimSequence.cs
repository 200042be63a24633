/*
 * Opens the journey through its trigger when reached rungs wait to be paid on the screen, then
 * lasts until both the journey and its unlocked-background screen are gone.
 */
using Core.Analytics;
using Core.UI;

namespace Core.LiveOps.Journey;

/// <summary>Opens the journey by itself when rungs wait to be paid, and lasts until the player is done with it.</summary>
public sealed class JourneyAutoClaimSequence(JourneyScreenTrigger owner) : BlockSequence, IMenuLoopUncounted
{
    public override string Name => nameof(JourneyAutoClaimSequence);

    public override IReadOnlyList<ScreenSlot> Opens => [UIController.Instance!.JourneyUI];

    static bool IsJourneyShown =>
        UIController.Instance is var hub && hub != null && (hub.JourneyUI.IsShown || hub.IsJourneyMetaUnlockedShown);

    public override bool CanExecuteSequence() => owner != null && UIController.Instance != null
        && JourneyService.IsAvailable && JourneyService.Instance.HasPresentablePendingClaims;

    public override bool WillExecuteBlockAction() => true;

    public override async Promise ExecuteSequenceAsync()
    {
        // Disposed only when the method ends, so it spans the whole wait below.
        using var unblocked = UIInputBlocker.Instance.SaveAndReset();
        owner.Open(OpenCause.Auto);
        while (IsJourneyShown) await Promise.YieldBeforeLateUpdate();
    }

    /// <summary>
    /// Pays without the screen and moves the paid-through level up, after which CanExecuteSequence
    /// finds nothing left to present.
    /// </summary>
    public override void CollectAllSequenceRewards() => JourneyService.Instance.ClaimAllPending();
}
