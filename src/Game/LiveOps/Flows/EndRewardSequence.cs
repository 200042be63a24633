using Core.Economy;
using Core.Shop.Data;
using Core.UI;
using Engine.Loop;

namespace Core.LiveOps;

/// <summary>
/// Hands rewards over in a feature's results popup, and waits until it is gone. Either <see cref="OnClaim"/> pays them, or they
/// <see cref="AreAlreadyPaid"/> and are only revealed.
/// </summary>
public abstract class EndRewardSequence<T> : FeatureSequence<T>, IMenuLoopUncounted, ICoinReveal
    where T : Service<T>, ILiveOpsFeature
{
    const float PauseBeforeSeconds = 0.2f, PauseAfterSeconds = 1.5f;

    bool m_isRevealing;

    public sealed override IReadOnlyList<ScreenSlot> Opens => [Results];

    /// <summary>None in a level, where the flow can't run: the player has to see there that the coins are enough to play on.</summary>
    long ICoinReveal.UnrevealedCoins => m_isRevealing || !AreAlreadyPaid || UIController.Instance == null || !Hub.MainUI.IsActive
        || !IsSwitchedOn || !IsPackReady || !IsDue()
            ? 0 : Reward.Total(PaidRewards, GameResourceType.Coin);

    protected abstract ResultsSlot Results { get; }

    /// <summary>What is paid is shown even if the feature is switched off before.</summary>
    protected sealed override bool IsSwitchedOn => AreAlreadyPaid || base.IsSwitchedOn;

    protected sealed override bool CanShow => Results.IsReady && !Results.IsShown;

    /// <summary>A screen to hide before the popup opens.</summary>
    protected virtual FeatureScreen? Screen => null;

    /// <summary>The coin counter is then set back, for the popup's coins to count it up.</summary>
    protected virtual bool AreAlreadyPaid => false;

    /// <summary>What was paid before the flow begins, and is due to be revealed. Reading it changes nothing.</summary>
    protected virtual IReadOnlyList<Reward> PaidRewards => [];

    /// <summary>The menu is seen for a moment before the popup, and for longer before whatever follows it.</summary>
    protected virtual bool PausesAroundPopup => false;

    /// <inheritdoc cref="ResultsShowing.Detail"/>
    protected virtual string? Detail => null;

    /// <summary>Called once a run. Without rewards the run is claimed and finished at once.</summary>
    protected virtual IReadOnlyList<Reward> TakeRewards() => PaidRewards;

    /// <summary>The player has tapped Claim.</summary>
    protected virtual void OnClaim() { }

    /// <summary>Called when the run is over, however it ended; use it to mark a reveal as seen.</summary>
    protected virtual void OnFinished() { }

    protected sealed override async Promise RunAsync()
    {
        // The player may go on meanwhile, and what they win then is no part of this run.
        if (await HandOverAsync()) await Promise.Wait(PauseAfterSeconds);
    }

    /// <returns>Whether a pause is to follow.</returns>
    async Promise<bool> HandOverAsync()
    {
        using var handover = Feature.BeginHandover();
        try
        {
            var rewards = TakeRewards();
            bool pauses = PausesAroundPopup && rewards.Count > 0;
            if (rewards.Count > 0) Screen?.Close();
            if (pauses) await PauseBeforePopupAsync();
            m_isRevealing = true;
            bool isClaimed = false;
            Results.Show(rewards, Claim, OnClosed, Detail);
            if (AreAlreadyPaid) Results.HoldCoins();
            await WaitWhileShownAsync(Results);
            return pauses;

            void Claim()
            {
                isClaimed = true;
                OnClaim();
            }

            // No frame follows the program's end, and what was still flying would be shown again at the next start.
            void OnClosed()
            {
                if (isClaimed && !App.IsPlaying) OnFinished();
            }
        }
        finally
        {
            OnFinished();
            m_isRevealing = false;
        }
    }

    /// <summary>Nothing can be touched meanwhile, or the popup would open over whatever the player has opened.</summary>
    static async Promise PauseBeforePopupAsync()
    {
        using var blocked = UIInputBlocker.Instance.Block();
        await Promise.Wait(PauseBeforeSeconds);
    }
}
