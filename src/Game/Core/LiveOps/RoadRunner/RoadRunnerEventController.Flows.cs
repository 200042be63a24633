namespace Core.LiveOps.RoadRunner;

/// <summary>What the menu's queue shows of a run: its start once, and the chests that are left at its end.</summary>
public sealed partial class RoadRunnerEventController
{
    /// <summary>The ladder's name in the menu's queue.</summary>
    const string QueueKey = "RoadRunnerEventController";

    const string StartSeenKey = "road_runner_start_seen";

    /// <summary>If false, only the menu button opens the screen of a new run.</summary>
    [Authored] public bool AutoShowStartPopup { get; private set; } = true;

    public bool NeedsStartIntro => CanJoin && !IsStartSeen;

    bool IsStartSeen => Config.Get(StartSeenKey, "") == EventId;

    public void AcknowledgeStart()
    {
        if (!IsFeatureEnabled || !HasEvent || IsStartSeen) return;
        Config.Set(StartSeenKey, EventId, ConfigFlags.Synced);
        GlobalSave.SaveToDisk();
        RaiseChanged();
    }

    public void BeginStartIntro()
    {
        AcknowledgeStart();
        Unseen.IntroScroll = true;
    }

    /// <summary>The player asks for the results; the next run may then begin even before the session's first level.</summary>
    public bool RequestEndResults()
    {
        if (ResultsClaimPending || !MenuFlows.CanRun<RoadRunnerResultSequence>()) return false;
        LiveOpsSessionPhase.MarkPlayerResolve(QueueKey);
        MenuFlows.Enqueue<RoadRunnerResultSequence>();
        return true;
    }

    /// <summary>The next run is introduced right after the results, unless the player opened those by hand.</summary>
    public bool TryEnqueueStartIntro() =>
        !LiveOpsSessionPhase.TakePlayerResolve(QueueKey) && !LiveOpsSessionPhase.IsInitial && NeedsStartIntro
        && MenuFlows.EnqueueFollowUp<RoadRunnerStartSequence>();
}
