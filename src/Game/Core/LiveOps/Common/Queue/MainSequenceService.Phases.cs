using Core.Events;
using DorvoBrumo.Backend.Save;
using Foundation.Sequences;

namespace Core.LiveOps;

/// <summary>What the game's events do to the queue, and the phases of a session.</summary>
public sealed partial class MainSequenceService :
    IEventHandler<GameInitializedEvent>, IEventHandler<ReturnFromLevelEvent>, IEventHandler<ReturnFromShopEvent>,
    IEventHandler<LevelPlayPopupShownEvent>, IEventHandler<LevelPlayPopupActionButtonClickedEvent>,
    IEventHandler<LevelPlayPopupExitButtonClickedEvent>, IEventHandler<LevelStartedEvent>, IPlayerSaveReloadable
{
    readonly HashSet<ISequence> m_initialPhaseDropLogged = [];
    bool m_levelStartedSinceReturn;

    public event Action? PhaseChanged;

    public MainSequencePhase Phase { get; private set; }

    public bool IsInitialPhase => Phase == MainSequencePhase.Initial;

    public bool IsCleanupPhase => Phase == MainSequencePhase.Cleanup;

    public bool IsBypassPhase => Phase == MainSequencePhase.Bypass;

    HandledEventKind KindOfReturn => Phase switch
    {
        MainSequencePhase.FirstLevel or MainSequencePhase.Cleanup => HandledEventKind.ReturnFromLevelCleanup,
        MainSequencePhase.Bypass => HandledEventKind.ReturnFromLevelBypass,
        _ => HandledEventKind.ReturnFromLevel,
    };

    public void AdvancePhase()
    {
        var next = IsBypassPhase ? MainSequencePhase.Active : Phase + 1;
        Log.Message($"[MainSequenceService] AdvancePhase: {Phase} -> {next}");
        Phase = next;
        m_initialPhaseDropLogged.Clear();
        foreach (var handler in Delegate.EnumerateInvocationList(PhaseChanged))
        {
            try { handler(); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }

    public void ExitInitialPhase()
    {
        if (IsInitialPhase) AdvancePhase();
    }

    public void EnqueueReturnFromLevel() => EnqueueSequencesForEvent(KindOfReturn);

    /// <summary>All are queued before one starts, so that their priorities decide and not the order of their files.</summary>
    public void EnqueueSequencesForEvent(HandledEventKind kind)
    {
        if (IsInitialPhase && kind != HandledEventKind.GameInitialized) return;
        bool isMenuLoop = kind == HandledEventKind.ReturnFromLevel;
        if (isMenuLoop) BeginMenuLoopPass();
        foreach (var flow in Flows)
        {
            if (!flow.OfferedAt.Contains(kind)) continue;
            Offer(flow, new OfferOptions(AllowInInitialPhase: true, FromMenuLoop: isMenuLoop && !flow.IsNeverHeldBack));
        }

        ProcessQueue();
    }

    /// <summary>Ends the pause if the play popup was closed other than by one of its buttons.</summary>
    public void Resume() => IsPaused = false;

    public void OnPlayerSaveReset() => LiveOpsSessionPhase.ClearPlayerResolves();

    public void OnEventReceived(ref GameInitializedEvent evt)
    {
        IsLaunchPassActive = IsInitialPhase;
        EnqueueSequencesForEvent(HandledEventKind.GameInitialized);
        RunInitialShows();
    }

    public void OnEventReceived(ref ReturnFromLevelEvent evt)
    {
        // A restored save also comes back to the menu, without a level.
        if (m_levelStartedSinceReturn) AdvancePhase();
        m_levelStartedSinceReturn = false;
        EnqueueReturnFromLevel();
    }

    public void OnEventReceived(ref ReturnFromShopEvent evt) => EnqueueSequencesForEvent(HandledEventKind.ReturnFromShop);

    public void OnEventReceived(ref LevelPlayPopupShownEvent evt) => IsPaused = true;

    public void OnEventReceived(ref LevelPlayPopupActionButtonClickedEvent evt) => ClearQueue();

    public void OnEventReceived(ref LevelPlayPopupExitButtonClickedEvent evt)
    {
        ClearQueue();
        EnqueueSequencesForEvent(HandledEventKind.PreLevelPopupExitButtonClicked);
    }

    public void OnEventReceived(ref LevelStartedEvent evt)
    {
        ClearQueue();
        m_levelStartedSinceReturn = true;
        ExitInitialPhase();
    }

    void Listen()
    {
        EventManager.AddListener<GameInitializedEvent>(this);
        EventManager.AddListener<ReturnFromLevelEvent>(this);
        EventManager.AddListener<ReturnFromShopEvent>(this);
        EventManager.AddListener<LevelPlayPopupShownEvent>(this);
        EventManager.AddListener<LevelPlayPopupActionButtonClickedEvent>(this);
        EventManager.AddListener<LevelPlayPopupExitButtonClickedEvent>(this);
        EventManager.AddListener<LevelStartedEvent>(this);
    }
}
