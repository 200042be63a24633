using Foundation.Sequences;

namespace Core.LiveOps;

/// <summary>
/// Of all that would open by itself on one visit to the menu, only a few flows do; the rest waits for the next visit. Not counted
/// are those marked as <see cref="IMenuLoopUncounted"/>, and whatever the player asks for.
/// </summary>
sealed class MenuLoopCap(List<SequenceRequest> queue, QueueClaim claim, Func<int> authoredMax)
{
    int? m_override;
    bool m_hasShownOffer;

    public int Max => m_override ?? authoredMax();

    /// <summary>Counted flows that have started on this visit.</summary>
    public int Shows { get; private set; }

    /// <summary>Visits so far. One begins at the launch, and one with each return from a level.</summary>
    public int Returns { get; private set; }

    public int PendingCount => queue.Count(static request => request.IsCounted);

    public bool IsReached => Shows >= Max;

    /// <summary>What the player or a feature asks for is shown without using up the cap.</summary>
    public static void Promote(SequenceRequest request)
    {
        if (request.IsCounted) Write($"{request.Sequence.Name} re-offered outside the loop — promoted, no longer counted");
        request.IsCounted = false;
    }

    /// <summary>The last place is never a second offer's.</summary>
    public bool HasRoomFor(ISequence flow) =>
        flow is IMenuLoopUncounted || Shows < (flow is IMenuLoopOffer && m_hasShownOffer ? Max - 1 : Max);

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
        (Shows, m_hasShownOffer) = (0, false);
        Returns++;
        Write(Max < 1
            ? $"return #{Returns} — cap is 0, the loop queues nothing counted"
            : $"return #{Returns} — cap {Max}, {PendingCount} loop request(s) still parked from before");
    }

    /// <summary>A counted flow starts. Those that have no room left are dropped.</summary>
    public void CountShow(SequenceRequest request)
    {
        request.IsCounted = false;
        m_hasShownOffer |= request.Sequence is IMenuLoopOffer;
        Shows++;
        Write($"{request.Sequence.Name} EXECUTED ({Shows}/{Max})");
        DropOthers();
    }

    static void Write(string message) => Log.Message($"[MENULOOP] {message}");

    void DropOthers()
    {
        var dropped = new List<string>();
        for (int i = queue.Count - 1; i >= 0; i--)
        {
            var request = queue[i];
            if (!request.IsCounted || HasRoomFor(request.Sequence)) continue;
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

        if (dropped.Count > 0) Write($"dropped {dropped.Count} loop request(s) until the next return: {string.Join(", ", dropped)}");
    }
}
