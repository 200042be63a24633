namespace Core.LiveOps;

/// <summary>
/// Of the flows that an ordinary return from a level offers (the menu loop), only a few show; the rest waits for another return.
/// </summary>
sealed class MenuLoopCap(List<SequenceRequest> queue, QueueClaim claim, Func<int> authoredMax)
{
    int? m_override;

    public int Max => m_override ?? authoredMax();

    /// <summary>Counted flows that have started since the last ordinary return.</summary>
    public int Shows { get; private set; }

    public int Returns { get; private set; }

    public int PendingCount => queue.Count(static request => request.IsCounted);

    public bool IsReached => Shows >= Max;

    /// <summary>What the player or a feature asks for is shown without using up the cap.</summary>
    public static void Promote(SequenceRequest request)
    {
        if (request.IsCounted) Write($"{request.Sequence.Name} re-offered outside the loop — promoted, no longer counted");
        request.IsCounted = false;
    }

    /// <param name="value">Below 0 restores the authored cap.</param>
    public void SetOverride(int value)
    {
        m_override = value < 0 ? null : value;
        Write(value < 0
            ? $"cap override cleared — asset value {authoredMax()} applies"
            : $"cap override set to {value}");
    }

    public void BeginReturn()
    {
        Shows = 0;
        Returns++;
        Write(Max < 1
            ? $"return #{Returns} — cap is 0, the loop queues nothing counted"
            : $"return #{Returns} — cap {Max}, {PendingCount} loop request(s) still parked from before");
    }

    /// <summary>A counted flow starts. The last one that may show drops the others.</summary>
    public void CountShow(SequenceRequest request)
    {
        request.IsCounted = false;
        Shows++;
        Write($"{request.Sequence.Name} EXECUTED ({Shows}/{Max})");
        if (IsReached) DropOthers();
    }

    static void Write(string message) => Log.Message($"[MENULOOP] {message}");

    void DropOthers()
    {
        var dropped = new List<string>();
        for (int i = queue.Count - 1; i >= 0; i--)
        {
            var request = queue[i];
            if (!request.IsCounted) continue;
            request.IsCounted = false;
            if (claim.Covers(request.Sequence))
            {
                Log.Warning(
                    $"[MainSequenceService] [{request.Sequence.Name}] DropMenuLoopRequests: claimed request left in place");
                continue;
            }

            request.State = RequestState.Dropped;
            queue.RemoveAt(i);
            dropped.Add(request.Sequence.Name);
        }

        Write($"cap reached ({Shows}/{Max}) — " + (dropped.Count == 0
            ? "nothing else from the loop was queued"
            : $"dropped {dropped.Count} loop request(s) until the next return: {string.Join(", ", dropped)}"));
    }
}
