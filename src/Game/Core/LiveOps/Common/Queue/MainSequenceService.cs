using Core.Events;
using Core.UI;
using Foundation.Sequences;

namespace Core.LiveOps;

/// <summary>
/// The one queue of all flows that the menu runs by itself: results, intros, offers, the success popup. It runs one at a time,
/// by priority, each when its conditions allow.
/// </summary>
public sealed partial class MainSequenceService : Service<MainSequenceService>
{
    const string BlockerName = nameof(MainSequenceService);

    /// <summary>By priority, then by arrival. The running request stays in it until its end.</summary>
    readonly List<SequenceRequest> m_requestQueue = [];

    ReferenceCountedBlocker m_executionBlocker = new(BlockerName);
    bool m_isProcessingQueue;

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

    public override void OnCreate() => Listen();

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

        if (HasStandingClaim) Log.Warning($"[MainSequenceService] ClearQueue: dropping armed target [{m_armedRoot?.Name}]");
        Disarm();
        m_executionBlocker = new ReferenceCountedBlocker(BlockerName);
        m_requestQueue.Clear();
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

        bool isNewClaim = options.IsForced && !ReferenceEquals(sequence, m_armedRoot);
        if (isNewClaim) Arm(sequence);
        sequence.Enqueue(
            (offered, priority, conditions) =>
            {
                if (isNewClaim) m_armedTargets.Add(offered);
                Admit(offered, priority, (SequenceExecutionCondition)conditions, options);
            },
            sequence.GetPriority(), sequence.GetConditions());

        if (isNewClaim && ExecutingSequence != null && m_armedTargets.Contains(ExecutingSequence))
        {
            Log.Message($"[MainSequenceService] [{sequence.Name}] Enqueue: forced target is already executing; force ignored");
            Disarm();
        }

        return true;
    }

    void Admit(IBlockSequence sequence, float priority, SequenceExecutionCondition conditions, OfferOptions options)
    {
        if (FindQueued(sequence) is { } queued)
        {
            if (!options.FromMenuLoop) Promote(queued);
            return;
        }

        bool isCounted = options.FromMenuLoop && sequence is not IMenuLoopUncounted;
        if (isCounted && IsMenuLoopCapReached) return;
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
                if (m_armedTargets.Contains(request.Sequence)) Disarm();
                if (PassesLastCheck(request))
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

    SequenceRequest? NextByPriority()
    {
        for (int i = 0; i < m_requestQueue.Count; i++)
        {
            if (CanRun(m_requestQueue[i])) return m_requestQueue[i];
        }

        return null;
    }

    /// <summary>
    /// Checking a flow ticks its feature, which may open a popup or clear the queue. A request that is now blocked moves behind
    /// those of equal priority; one that has nothing to show any more is dropped.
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
        if (request.IsCounted) CountShow(request);
        if (UIController.Instance != null) UIController.Instance.HoldPointerInputThisFrame();

        await sequence.ExecuteSequenceAsync();

        Log.Message($"[MainSequenceService] [{sequence.Name}] ExecuteRequest: Execution completed successfully");
        GlobalSave.SaveToDisk();
        await GCUtility.ProcessUnloadRequestAsync();
    }

    /// <param name="Admitted">Receives the requests that the offer makes.</param>
    readonly record struct OfferOptions(
        bool BypassCanExecute = false, bool AllowInInitialPhase = false, bool IsForced = false, bool FromMenuLoop = false,
        List<SequenceRequest>? Admitted = null);
}
