namespace Core.LiveOps;

/// <summary>
/// Of the flows that an ordinary return from a level offers, only a few show; the rest waits for another return.
/// </summary>
public sealed partial class MainSequenceService
{
    [Authored] int m_maxMenuLoopShows = 2;

    int? m_menuLoopCapOverride;

    public int MaxMenuLoopShows => m_menuLoopCapOverride ?? m_maxMenuLoopShows;

    /// <summary>Counted flows that have started since the last ordinary return.</summary>
    public int MenuLoopShows { get; private set; }

    public int MenuLoopReturns { get; private set; }

    public int MenuLoopPendingCount => m_requestQueue.Count(static request => request.IsCounted);

    public bool IsMenuLoopCapReached => MenuLoopShows >= MaxMenuLoopShows;

    /// <param name="value">Below 0 restores the authored cap.</param>
    public void SetMenuLoopCapOverride(int value)
    {
        m_menuLoopCapOverride = value < 0 ? null : value;
        LogMenuLoop(value < 0
            ? $"cap override cleared — asset value {m_maxMenuLoopShows} applies"
            : $"cap override set to {value}");
    }

    static void LogMenuLoop(string message) => Log.Message($"[MENULOOP] {message}");

    /// <summary>What the player or a feature asks for is shown without using up the cap.</summary>
    static void Promote(SequenceRequest request)
    {
        if (request.IsCounted) LogMenuLoop($"{request.Sequence.Name} re-offered outside the loop — promoted, no longer counted");
        request.IsCounted = false;
    }

    void BeginMenuLoopPass()
    {
        MenuLoopShows = 0;
        MenuLoopReturns++;
        LogMenuLoop(MaxMenuLoopShows < 1
            ? $"return #{MenuLoopReturns} — cap is 0, the loop queues nothing counted"
            : $"return #{MenuLoopReturns} — cap {MaxMenuLoopShows}, "
                + $"{MenuLoopPendingCount} loop request(s) still parked from before");
    }

    void CountShow(SequenceRequest request)
    {
        request.IsCounted = false;
        MenuLoopShows++;
        LogMenuLoop($"{request.Sequence.Name} EXECUTED ({MenuLoopShows}/{MaxMenuLoopShows})");
        if (IsMenuLoopCapReached) DropMenuLoopRequests();
    }

    void DropMenuLoopRequests()
    {
        var dropped = new List<string>();
        for (int i = m_requestQueue.Count - 1; i >= 0; i--)
        {
            var request = m_requestQueue[i];
            if (!request.IsCounted) continue;
            request.IsCounted = false;
            if (m_armedTargets.Contains(request.Sequence))
            {
                Log.Warning(
                    $"[MainSequenceService] [{request.Sequence.Name}] DropMenuLoopRequests: claimed request left in place");
                continue;
            }

            request.State = RequestState.Dropped;
            m_requestQueue.RemoveAt(i);
            dropped.Add(request.Sequence.Name);
        }

        LogMenuLoop($"cap reached ({MenuLoopShows}/{MaxMenuLoopShows}) — " + (dropped.Count == 0
            ? "nothing else from the loop was queued"
            : $"dropped {dropped.Count} loop request(s) until the next return: {string.Join(", ", dropped)}"));
    }
}
