using System.Runtime.ExceptionServices;
using Core.Economy;
using Core.UI;
using Engine.Loop;

namespace Core.LiveOps.Journey;

/// <summary>The run that pays the waiting rungs one after the other: scroll, climb, claim, break the lock.</summary>
public sealed partial class JourneyScreen
{
    [Authored] float m_scrollToMilestoneDuration = 0.45f;
    [Authored] float m_delayBetweenMilestones = 0.25f;
    [Authored] RewardCopies m_rewardCopies = null!;

    /// <summary>Over the whole screen during a run, so that nothing else can be touched.</summary>
    [Authored] SceneObject? m_skipButton;

    /// <summary>The player has tapped: the rest of the run is paid at once, and the screen closes.</summary>
    bool m_isSkipped;

    /// <summary>The last background that the run unlocked; it is presented afterwards.</summary>
    string? m_lastClaimedMetaId;

    static JourneyScreen() => FreshStart.Add(static () => DebugSkipAnimations = false);

    public static event Action? DebugSkipAnimationsChanged;

    /// <summary>For developers: rungs are paid at once, also those of a run that has begun.</summary>
    public static bool DebugSkipAnimations
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            DebugSkipAnimationsChanged?.Invoke();
        }
    }

    public bool IsAutoClaiming
    {
        get;
        private set => m_skipButton.SetActiveIfPresent(field = value);
    }

    [Callable]
    void Skip() => m_isSkipped = true;

    void TryStartAutoClaim()
    {
        if (m_entries.Count > 0) (Journey.HasPendingClaims ? RunAutoClaimAsync(Showing) : ClimbToPlayerAsync()).Forget();
    }

    Promise ClimbToPlayerAsync()
    {
        Journey.SetAnimatedThroughLevel(Journey.PlayerLevel);
        return AnimateFillToLevelAsync(Journey.PlayerLevel);
    }

    async Promise RunAutoClaimAsync(int showing)
    {
        (IsAutoClaiming, m_isSkipped, m_lastClaimedMetaId) = (true, false, null);
        try
        {
            await Promise.Yield(); // a run without animations would close the screen while it is still being switched on
            while (IsStillShowing(showing) && m_entries.FindIndex(entry => entry.Claimable) is >= 0 and var index)
                await ClaimAsync(index, showing);
            if (IsStillShowing(showing) && !Journey.HasPendingClaims) await ClimbToPlayerAsync();
        }
        finally
        {
            if (IsStillShowing(showing)) EndAutoClaim();
        }
    }

    async Promise ClaimAsync(int index, int showing)
    {
        var entry = m_entries[index];
        bool isSilent = entry.UnlockLevel <= Journey.SilentClaimMaxLevel;
        await PresentAsync(() => ScrollToMilestoneAsync(index));
        await PresentAsync(() => AnimateFillToLevelAsync(entry.UnlockLevel));
        if (!IsStillShowing(showing)) return;

        m_entries[index] = m_entries[index].AsClaimed(); // also if it is refused, or the run would never end
        if (Journey.TryClaim(entry.MilestoneId, isAutoClaim: false) != JourneyClaimResult.Success) return;
        if (entry.HasBackground && !isSilent) m_lastClaimedMetaId = entry.MetaId;
        await PresentAsync(() => PlayClaimAnimationAsync(index));
        if (!IsStillShowing(showing)) return;

        if (entry.HasBackground && Backgrounds.CanSelect(entry.MetaId) == MetaSelectResult.Success) MarkEntrySelected(index);
        RebindRealizedRow(index);
        await PresentAsync(() => Promise.Wait(m_delayBetweenMilestones));

        Promise PresentAsync(Func<Promise> step) =>
            isSilent || !IsAnimating(showing) ? Promise.Resolved() : AwaitStepAsync(step, showing);
    }

    bool IsAnimating(int showing) => IsStillShowing(showing) && !DebugSkipAnimations && !m_isSkipped;

    /// <summary>Waits for a step, but lets it go on alone when the screen closes or the run is skipped.</summary>
    async Promise AwaitStepAsync(Func<Promise> step, int showing)
    {
        bool isOver = false;
        ExceptionDispatchInfo? failure = null;
        WatchAsync().Forget();
        while (!isOver && IsAnimating(showing)) await Promise.Yield();
        failure?.Throw();

        async Promise WatchAsync()
        {
            try { await step(); }
            catch (Exception exception) when (IsAnimating(showing)) { failure = ExceptionDispatchInfo.Capture(exception); }
            finally { isOver = true; }
        }
    }

    void EndAutoClaim()
    {
        IsAutoClaiming = false;
        Refresh();
        if (m_lastClaimedMetaId != null) UIController.Instance!.ShowJourneyMetaUnlockedUI(m_lastClaimedMetaId);
        if (m_lastClaimedMetaId != null || m_isSkipped) Close();
    }

    async Promise ScrollToMilestoneAsync(int index)
    {
        await m_scroll.AnimateToPosition(GetCenteredPosition(index), m_scrollToMilestoneDuration, JTEase.InOutQuad);
        if (IsOpen) m_scroll.UpdateNow();
    }

    async Promise PlayClaimAnimationAsync(int index)
    {
        var (entry, row) = (m_entries[index], m_realizedRows.GetValueOrDefault(index));
        var start = Owner.Position;
        if (row is JourneyMetaRow postcard) await postcard.PlayUnlockAsync();
        if (row is JourneyRegularRow regular)
        {
            await regular.PlayClaimAnimationAsync();
            start = regular.RewardAnchorPosition;
        }

        await m_rewardCopies.PlayAsync(Reward.ToRewards(entry.Rewards), _ => start);
    }

    void OnDebugSkipAnimationsChanged()
    {
        if (DebugSkipAnimations && m_fillTween.IsValid) SetFillLevelInstant(m_climbToLevel);
    }
}
