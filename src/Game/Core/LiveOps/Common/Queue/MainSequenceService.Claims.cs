using Foundation.Sequences;

namespace Core.LiveOps;

/// <summary>
/// Claims: a forced offer of a flow. The first of its requests that can run goes ahead of all others, which ends the claim.
/// </summary>
public sealed partial class MainSequenceService
{
    /// <summary>All that the claim offered, queued or not.</summary>
    readonly HashSet<IBlockSequence> m_armedTargets = new(ReferenceEqualityComparer.Instance);

    ISequence? m_armedRoot;
    bool m_armedWaitLogged;

    public bool HasStandingClaim => m_armedTargets.Count > 0;

    /// <summary>
    /// Queues a flow that must come right after the running one; it is queued normally if another flow has claimed that place.
    /// </summary>
    /// <returns>False if it had nothing to show.</returns>
    public bool EnqueueFollowUp(ISequence? sequence)
    {
        if (sequence == null) return false;
        if (HasStandingClaim) return Enqueue(sequence);
        if (!Offer(sequence, new OfferOptions(IsForced: true))) return false;
        if (ReferenceEquals(m_armedRoot, sequence) && FirstClaimed() == null)
        {
            Log.Message($"[MainSequenceService] [{sequence.Name}] EnqueueFollowUp: nothing from the tree was queued (gate "
                + "refused) — no claim kept");
            Disarm();
            return false;
        }

        ProcessQueue();
        return true;
    }

    void Arm(ISequence root)
    {
        Disarm();
        m_armedRoot = root;
    }

    void Disarm()
    {
        m_armedTargets.Clear();
        m_armedRoot = null;
        m_armedWaitLogged = false;
    }

    SequenceRequest? NextClaimed()
    {
        if (!HasStandingClaim) return null;
        if (FirstClaimed() is not { } request)
        {
            Log.Error($"[MainSequenceService] [{m_armedRoot?.Name}] ArmedTarget: no queued request from this sequence; returning "
                + "to normal priority order");
            Disarm();
            return null;
        }

        if (CanRun(request)) return request;
        if (!m_armedWaitLogged) LogHeldClaim(request);
        m_armedWaitLogged = true;
        return null;
    }

    SequenceRequest? FirstClaimed()
    {
        foreach (var request in m_requestQueue)
        {
            if (m_armedTargets.Contains(request.Sequence)) return request;
        }

        return null;
    }

    void LogHeldClaim(SequenceRequest request)
    {
        var refusal = CheckSequenceExecutionConditions(request.Conditions);
        string reason = refusal == SequenceExecutionCondition.Allowed
            ? "CanExecuteSequence returned false"
            : $"blocked by {refusal}";
        Log.Message($"[MainSequenceService] [{request.Sequence.Name}] ArmedTarget: {reason}; "
            + "holding the claim, queue continues by priority until it clears");
    }
}
