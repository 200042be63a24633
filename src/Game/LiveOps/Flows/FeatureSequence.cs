using Core.UI;

namespace Core.LiveOps;

/// <summary>A flow of an event or offer. It runs only while the feature is on and its pack is there, and after a tick.</summary>
public abstract class FeatureSequence<T> : BlockSequence where T : Service<T>, ILiveOpsFeature
{
    public override string Name => GetType().Name;

    protected static T Feature => Service<T>.Instance;

    protected static UIController Hub => UIController.Instance!;

    protected virtual bool IsSwitchedOn => Feature.IsFeatureEnabled;

    protected virtual bool IsPackReady => LiveOpsAssetService.IsReady(Feature.FeatureKey);

    /// <summary>False holds back a flow that is due, as while its screen is open already.</summary>
    protected virtual bool CanShow => true;

    public override bool WillExecuteBlockAction() => true;

    public sealed override bool CanExecuteSequence()
    {
        if (UIController.Instance == null || !IsSwitchedOn) return false;
        Feature.Tick();
        ClearFinishedRound();
        return IsDue() && CanShow && IsPackReady;
    }

    public override string? FindRefusal()
    {
        if (UIController.Instance == null) return "its feature hasn't started";
        if (!IsSwitchedOn) return "its feature is switched off";
        if (IsDue() && CanShow && IsPackReady) return null;
        if (!Feature.IsFeatureEnabled) return "its feature is switched off";
        if (!Feature.IsUnlocked) return DescribeLock();
        if (!IsPackReady) return "its pack hasn't been downloaded, or it has no pack.xml";
        if (IsDue()) return $"it is due, but its screen is open or can't open ({GetType().Name}.{nameof(CanShow)})";
        string nothing = $"it has nothing to show ({GetType().Name}.{nameof(IsDue)})";
        return Feature.HasActiveEvent ? nothing : $"{nothing}, and no round of its feature runs";
    }

    public sealed override async Promise ExecuteSequenceAsync()
    {
        // The queue blocks input while a flow runs, and the player has to answer this one.
        using var unblocked = UIInputBlocker.Instance.SaveAndReset();
        if (UIController.Instance != null) await RunAsync();
    }

    protected static async Promise WaitWhileShownAsync(ScreenSlot screen)
    {
        while (screen.Existing != null && screen.Existing.IsActive) await Promise.YieldBeforeLateUpdate();
    }

    /// <summary>
    /// After a round's results, invites to the next round, which takes its turn among the other invitations. Players who have opened
    /// those results by hand know where the button is.
    /// </summary>
    protected static void InviteToNext<TFlow>() where TFlow : BlockSequence
    {
        if (!LiveOpsSessionPhase.TakePlayerResolve(typeof(T).Name)) MenuFlows.EnqueueByItself<TFlow>();
    }

    /// <summary>Called before the queue asks: a round that is over and owes nothing makes room for the next.</summary>
    protected virtual void ClearFinishedRound() { }

    static string DescribeLock() =>
        Feature.ClosedBecause ?? (PlayerLevel.Value < Feature.UnlockLevel
            ? $"it opens at level {Feature.UnlockLevel}" : "its feature has no round for this player");

    /// <summary>Whether there is something for this flow to show. Also asked for testers, so it must change nothing.</summary>
    protected abstract bool IsDue();

    protected abstract Promise RunAsync();
}
