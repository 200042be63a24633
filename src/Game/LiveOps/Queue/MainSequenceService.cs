using Core.Events;
using Core.UI;
using DorvoBrumo.Backend.Save;
using Foundation.Sequences;

namespace Core.LiveOps;

/// <summary>
/// The one queue of all flows that the menu runs by itself: results, intros, offers, the success popup. It runs one at a time,
/// by priority, each when its conditions allow.
/// </summary>
public sealed class MainSequenceService : Service<MainSequenceService>,
    IEventHandler<GameInitializedEvent>, IEventHandler<ReturnFromLevelEvent>, IEventHandler<ReturnFromShopEvent>,
    IEventHandler<LevelPlayPopupShownEvent>, IEventHandler<LevelPlayPopupActionButtonClickedEvent>,
    IEventHandler<LevelPlayPopupExitButtonClickedEvent>, IEventHandler<LevelStartedEvent>, IPlayerSaveReloadable
{
    const string BlockerName = nameof(MainSequenceService);

    /// <summary>By priority, then by arrival. The running request stays in it until its end.</summary>
    readonly List<SequenceRequest> m_requestQueue = [];

    readonly HashSet<ISequence> m_initialPhaseDropLogged = [];
    readonly QueueClaim m_claim;
    readonly MenuLoopCap m_menuLoop;
    readonly LaunchShows m_launch;

    [Authored] int m_maxMenuLoopShows = 2;

    ReferenceCountedBlocker m_executionBlocker = new(BlockerName);
    bool m_isProcessingQueue;

    bool m_levelStartedSinceReturn;

    public MainSequenceService()
    {
        m_claim = new QueueClaim(m_requestQueue);
        m_menuLoop = new MenuLoopCap(m_requestQueue, m_claim, () => m_maxMenuLoopShows);
        m_launch = new LaunchShows(this);
    }

    public event Action? PhaseChanged;

    /// <summary>Other services graft and offer flows while they are created.</summary>
    public override int ExecutionOrder => int.MinValue;

    /// <summary>The flows of all features.</summary>
    [Authored] public List<MenuFlow> Flows { get; private set; } = [];

    public IBlockSequence? ExecutingSequence { get; private set; }

    public bool IsExecuting => ExecutingSequence != null;

    /// <summary>Something is queued or running.</summary>
    public bool IsSequencePlaying => m_requestQueue.Count > 0;

    /// <summary>Something waits for its turn that would open if the menu were quiet.</summary>
    public bool HasDueFlow => m_requestQueue.Exists(request => request.State == RequestState.Waiting && MayExecute(request));

    public bool IsPaused { get; private set; }

    public IEnumerable<IBlockSequence> QueuedSequences => m_requestQueue.Select(static request => request.Sequence);

    public bool HasStandingClaim => m_claim.IsStanding;

    public MainSequencePhase Phase { get; private set; }

    public bool IsInitialPhase => Phase == MainSequencePhase.Initial;

    public bool IsCleanupPhase => Phase == MainSequencePhase.Cleanup;

    public bool IsBypassPhase => Phase == MainSequencePhase.Bypass;

    /// <summary>What the next return from a level would count as.</summary>
    public HandledEventKind KindOfReturn => Phase switch
    {
        MainSequencePhase.FirstLevel or MainSequencePhase.Cleanup => HandledEventKind.ReturnFromLevelCleanup,
        MainSequencePhase.Bypass => HandledEventKind.ReturnFromLevelBypass,
        _ => HandledEventKind.ReturnFromLevel,
    };

    public int InitialResultShows => m_launch.ResultShows;

    public int InitialStartShows => m_launch.StartShows;

    public int InitialResultCount => Flows.Count(static flow => flow.AtLaunch == InitialShowStage.Result);

    public int InitialStartCount => Flows.Count(static flow => flow.AtLaunch == InitialShowStage.Start);

    public bool IsRunningInitialShows => m_launch.IsRunning;

    /// <inheritdoc cref="LaunchShows.IsPassActive"/>
    public bool IsLaunchPassActive => m_launch.IsPassActive;

    public int MaxMenuLoopShows => m_menuLoop.Max;

    /// <inheritdoc cref="MenuLoopCap.Shows"/>
    public int MenuLoopShows => m_menuLoop.Shows;

    public int MenuLoopReturns => m_menuLoop.Returns;

    public int MenuLoopPendingCount => m_menuLoop.PendingCount;

    public bool IsMenuLoopCapReached => m_menuLoop.IsReached;

    /// <inheritdoc cref="MenuLoopCap.HasRoomFor"/>
    public bool HasRoomFor(ISequence flow) => m_menuLoop.HasRoomFor(flow);

    public override void OnCreate()
    {
        EventManager.AddListener<GameInitializedEvent>(this);
        EventManager.AddListener<ReturnFromLevelEvent>(this);
        EventManager.AddListener<ReturnFromShopEvent>(this);
        EventManager.AddListener<LevelPlayPopupShownEvent>(this);
        EventManager.AddListener<LevelPlayPopupActionButtonClickedEvent>(this);
        EventManager.AddListener<LevelPlayPopupExitButtonClickedEvent>(this);
        EventManager.AddListener<LevelStartedEvent>(this);
    }

    public override void OnLateUpdate()
    {
        if (m_requestQueue.Count > 0) ProcessQueue();
    }

    /// <summary>Offers a flow and all flows attached to it.</summary>
    /// <param name="isForced">Makes it a claim, which runs ahead of the order of priorities.</param>
    /// <returns>Whether the offer was made; the flow may still have had nothing to show.</returns>
    public bool Enqueue(ISequence? sequence, bool bypassCanExecute = false, bool allowInInitialPhase = false, bool isForced = false)
    {
        if (!Offer(sequence, new OfferOptions(bypassCanExecute, allowInInitialPhase, isForced))) return false;
        ProcessQueue();
        return true;
    }

    /// <summary>
    /// Offers a flow that has become due in the middle of a visit to the menu. It takes its turn, and counts, like those that were due
    /// at its beginning.
    /// </summary>
    public void EnqueueByItself(ISequence? sequence)
    {
        if (Offer(sequence, new OfferOptions(FromMenuLoop: true))) ProcessQueue();
    }

    /// <summary>
    /// Queues a flow that must come right after the running one; it is queued normally if another flow has claimed that place.
    /// </summary>
    /// <returns>False if it had nothing to show.</returns>
    public bool EnqueueFollowUp(ISequence? sequence)
    {
        if (sequence == null) return false;
        if (HasStandingClaim) return Enqueue(sequence);
        if (!Offer(sequence, new OfferOptions(IsForced: true))) return false;
        if (ReferenceEquals(m_claim.Root, sequence) && m_claim.FindFirst() == null)
        {
            Log.Message($"[MainSequenceService] [{sequence.Name}] EnqueueFollowUp: nothing from the tree was queued (gate "
                + "refused) — no claim kept");
            m_claim.End();
            return false;
        }

        ProcessQueue();
        return true;
    }

    /// <summary>
    /// No flow that waits for <see cref="SequenceExecutionCondition.Blocked"/> starts until the hold is disposed.
    /// </summary>
    public ReferenceCountedBlocker.Disposable BlockExecution() => m_executionBlocker.Block();

    /// <summary>Clears all waiting requests, holds and the pause. A running flow continues.</summary>
    public void ClearQueue()
    {
        IsPaused = false;
        foreach (var request in m_requestQueue)
        {
            if (request.State == RequestState.Waiting) request.State = RequestState.Cleared;
        }

        if (HasStandingClaim) Log.Warning($"[MainSequenceService] ClearQueue: dropping armed target [{m_claim.Root?.Name}]");
        m_claim.End();
        m_executionBlocker = new ReferenceCountedBlocker(BlockerName);
        m_requestQueue.Clear();
    }

    /// <summary>The first of the conditions that holds a flow back now.</summary>
    public SequenceExecutionCondition CheckSequenceExecutionConditions(SequenceExecutionCondition conditions) =>
        MenuConditions.FindFirst(conditions, m_executionBlocker.IsBlocked);

    public bool IsQueued(ISequence sequence) => FindQueued(sequence) != null;

    /// <inheritdoc cref="FlowHindrances.Describe"/>
    public string WhyNot(MenuFlow flow) => new FlowHindrances(this).Describe(flow);

    public void RunInitialShows() => m_launch.RunAsync().Forget();

    /// <inheritdoc cref="MenuLoopCap.SetOverride"/>
    public void SetMenuLoopCapOverride(int value) => m_menuLoop.SetOverride(value);

    public void AdvancePhase()
    {
        var next = IsBypassPhase ? MainSequencePhase.Active : Phase + 1;
        Log.Message($"[MainSequenceService] AdvancePhase: {Phase} -> {next}");
        Phase = next;
        m_initialPhaseDropLogged.Clear();
        Listeners.Notify(PhaseChanged);
    }

    public void ExitInitialPhase()
    {
        if (IsInitialPhase) AdvancePhase();
    }

    public void EnqueueReturnFromLevel() => EnqueueSequencesForEvent(KindOfReturn);

    /// <summary>
    /// All are queued before one starts, so that their priorities decide and not the order of their files. Before the session's first
    /// level, nothing is offered in the open menu but what was won.
    /// </summary>
    public void EnqueueSequencesForEvent(HandledEventKind kind)
    {
        if (IsInitialPhase && kind != HandledEventKind.GameInitialized)
        {
            MenuFlows.EnqueueResults();
            return;
        }

        bool isSameVisit = kind is HandledEventKind.PreLevelPopupExitButtonClicked or HandledEventKind.ReturnFromShop;
        if (!isSameVisit) m_menuLoop.BeginReturn();
        foreach (var flow in Flows)
        {
            if (flow.OfferedAt.Contains(kind)) Offer(flow, new OfferOptions(AllowInInitialPhase: true, FromMenuLoop: true));
        }

        ProcessQueue();
    }

    /// <summary>Ends the pause if the play popup was closed other than by one of its buttons.</summary>
    public void Resume() => IsPaused = false;

    public void OnPlayerSaveReset() => LiveOpsSessionPhase.ClearPlayerResolves();

    public void OnEventReceived(ref GameInitializedEvent evt)
    {
        m_launch.BeginPass();
        EnqueueSequencesForEvent(HandledEventKind.GameInitialized);
        RunInitialShows();
    }

    public void OnEventReceived(ref ReturnFromLevelEvent evt)
    {
        // A restored save also comes back to the menu, without a level. The game may have been opened just before.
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

    /// <returns>The requests that the offer has made.</returns>
    internal List<SequenceRequest> EnqueueAtLaunch(MenuFlow flow)
    {
        var requests = new List<SequenceRequest>(2);
        Offer(flow, new OfferOptions(AllowInInitialPhase: true, FromMenuLoop: true, Admitted: requests));
        if (requests.Count > 0) ProcessQueue();
        return requests;
    }

    static bool MayExecute(SequenceRequest request) => request.BypassCanExecute || SafeCanExecuteSequence(request.Sequence);

    static bool SafeCanExecuteSequence(ISequence sequence)
    {
        try { return sequence.CanExecuteSequence(); }
        catch (Exception exception)
        {
            Log.Exception(exception);
            return false;
        }
    }

    /// <summary>Queues without starting anything.</summary>
    bool Offer(ISequence? sequence, OfferOptions options)
    {
        if (sequence == null)
        {
            Log.Warning("[MainSequenceService] Enqueue: Ignored null sequence");
            return false;
        }

        if (IsInitialPhase && !options.AllowInInitialPhase)
        {
            if (m_initialPhaseDropLogged.Add(sequence))
                Log.Message(
                    $"[MainSequenceService] [{sequence.Name}] Enqueue: dropped, phase is Initial (logged once per sequence)");
            return false;
        }

        bool isNewClaim = options.IsForced && !ReferenceEquals(sequence, m_claim.Root);
        if (isNewClaim) m_claim.Begin(sequence);
        sequence.Enqueue(
            (offered, priority, conditions) =>
            {
                if (isNewClaim) m_claim.Add(offered);
                Admit(offered, priority, (SequenceExecutionCondition)conditions, options);
            },
            sequence.GetPriority(), sequence.GetConditions());

        if (isNewClaim && ExecutingSequence != null && m_claim.Covers(ExecutingSequence))
        {
            Log.Message($"[MainSequenceService] [{sequence.Name}] Enqueue: forced target is already executing; force ignored");
            m_claim.End();
        }

        return true;
    }

    void Admit(IBlockSequence sequence, float priority, SequenceExecutionCondition conditions, OfferOptions options)
    {
        if (FindQueued(sequence) is { } queued)
        {
            if (!options.FromMenuLoop) MenuLoopCap.Promote(queued);
            return;
        }

        bool isCounted = options.FromMenuLoop && sequence is not IMenuLoopUncounted;
        if (isCounted && !HasRoomFor(sequence)) return;
        if (!options.BypassCanExecute && !SafeCanExecuteSequence(sequence)) return;

        var request = new SequenceRequest(sequence, priority, conditions, options.BypassCanExecute) { IsCounted = isCounted };
        InsertSorted(request);
        options.Admitted?.Add(request);
    }

    void InsertSorted(SequenceRequest request)
    {
        int later = m_requestQueue.FindIndex(other => other.Priority > request.Priority);
        m_requestQueue.Insert(later < 0 ? m_requestQueue.Count : later, request);
    }

    SequenceRequest? FindQueued(ISequence sequence) => m_requestQueue.Find(request => request.Sequence.Equals(sequence));

    void ProcessQueue()
    {
        if (!m_isProcessingQueue) ProcessQueueAsync().Forget();
    }

    async Promise ProcessQueueAsync()
    {
        m_isProcessingQueue = true;
        try
        {
            while (!IsPaused && (NextClaimed() ?? NextByPriority()) is { } request)
            {
                if (IsPreparing(request.Sequence))
                {
                    await Promise.Yield();
                    continue;
                }

                bool isReady = PassesLastCheck(request);
                if (m_claim.Covers(request.Sequence)) m_claim.End(); // the check may have claimed it once more
                if (isReady)
                {
                    await RunAsync(request);
                    continue;
                }

                EventManager.SendEvent(new MainSequenceFinishedEvent());
                if (request.State == RequestState.Waiting) break; // until the next frame's scan
            }
        }
        finally { m_isProcessingQueue = false; }
    }

    /// <summary>
    /// A flow begins when its screens are built and their pictures read, in the frames before: all at once would hold up the picture.
    /// </summary>
    static bool IsPreparing(IBlockSequence sequence)
    {
        if (sequence is not BlockSequence flow || UIController.Instance == null) return false;
        bool isPreparing = false;
        foreach (var screen in flow.Opens)
        {
            bool wasBuilt = screen.Existing != null, isReady = screen.Prepare();
            isPreparing |= !isReady || (!wasBuilt && screen.Existing != null);
        }

        return isPreparing;
    }

    SequenceRequest? NextClaimed()
    {
        if (!HasStandingClaim) return null;
        if (m_claim.FindFirst() is not { } request)
        {
            Log.Error($"[MainSequenceService] [{m_claim.Root?.Name}] ArmedTarget: no queued request from this sequence; returning "
                + "to normal priority order");
            m_claim.End();
            return null;
        }

        if (CanRun(request)) return request;
        if (!m_claim.IsHoldLogged) m_claim.LogHold(request, CheckSequenceExecutionConditions(request.Conditions));
        return null;
    }

    SequenceRequest? NextByPriority()
    {
        for (int i = 0; i < m_requestQueue.Count; i++)
        {
            if (CanRun(m_requestQueue[i])) return m_requestQueue[i];
        }

        return null;
    }

    bool CanRun(SequenceRequest request) =>
        CheckSequenceExecutionConditions(request.Conditions) == SequenceExecutionCondition.Allowed && MayExecute(request);

    /// <summary>
    /// The scan has just checked this request. But to check a flow ticks its feature, which may open a popup or clear the queue,
    /// and nothing tells whether it did; so all is looked at once more. A request that is now blocked moves behind those of equal
    /// priority; one that has nothing to show any more is dropped.
    /// </summary>
    bool PassesLastCheck(SequenceRequest request)
    {
        var refusal = CheckSequenceExecutionConditions(request.Conditions);
        bool isHeldBack = refusal != SequenceExecutionCondition.Allowed;
        if (!isHeldBack && MayExecute(request)) return request.State == RequestState.Waiting;
        if (!m_requestQueue.Remove(request)) return false;

        Log.Message($"[MainSequenceService] [{request.Sequence.Name}] ExecuteRequest: " +
            (isHeldBack ? $"Skipping (pre-lock), ResultCode: {refusal}" : "Dropping, CanExecuteSequence returned false"));
        if (isHeldBack) InsertSorted(request);
        else request.State = RequestState.Dropped;
        return false;
    }

    async Promise RunAsync(SequenceRequest request)
    {
        var sequence = request.Sequence;
        ExecutingSequence = sequence;
        request.State = RequestState.Running;
        EventManager.SendEvent(new MainSequenceStartedEvent());
        try { await ExecuteAsync(request); }
        catch (Exception exception)
        {
            string message = $"[{sequence.Name}] ExecuteRequest: Dropping, Sequence execution failed";
            Log.Exception(new InvalidOperationException($"[MainSequenceService] {message}", exception));
        }

        request.State = RequestState.Executed;
        EventManager.SendEvent(new MainSequenceFinishedEvent());
        ExecutingSequence = null;
        m_requestQueue.Remove(request);
    }

    /// <summary>Runs the flow in an input-blocker scope of its own, so that holds that it leaks end with it.</summary>
    async Promise ExecuteAsync(SequenceRequest request)
    {
        var sequence = request.Sequence;
        using var inputScope = UIInputBlocker.Instance.SaveAndReset();
        if (sequence.WillExecuteBlockAction()) UIInputBlocker.Instance.Block();
        Log.Message($"[MainSequenceService] [{sequence.Name}] ExecuteRequest: Started sequence execution");
        if (request.IsCounted) m_menuLoop.CountShow(request);
        if (UIController.Instance != null) UIController.Instance.HoldPointerInputThisFrame();

        await sequence.ExecuteSequenceAsync();

        Log.Message($"[MainSequenceService] [{sequence.Name}] ExecuteRequest: Execution completed successfully");
        GlobalSave.SaveToDisk();
        await GCUtility.ProcessUnloadRequestAsync();
    }

    /// <param name="FromMenuLoop">Nobody has asked for it: it opens by itself.</param>
    /// <param name="Admitted">Receives the requests that the offer makes.</param>
    readonly record struct OfferOptions(
        bool BypassCanExecute = false, bool AllowInInitialPhase = false, bool IsForced = false, bool FromMenuLoop = false,
        List<SequenceRequest>? Admitted = null);
}
