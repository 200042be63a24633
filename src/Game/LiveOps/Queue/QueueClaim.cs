using Foundation.Sequences;

namespace Core.LiveOps;

/// <summary>
/// The claim of a forced offer: the first of its requests that can run goes ahead of all others, which ends the claim. There is
/// one at a time.
/// </summary>
sealed class QueueClaim(List<SequenceRequest> queue)
{
    /// <summary>All that the claim offered, queued or not.</summary>
    readonly HashSet<IBlockSequence> m_targets = new(ReferenceEqualityComparer.Instance);

    /// <summary>The flow that was offered; its requests are those of the flows attached to it.</summary>
    public ISequence? Root { get; private set; }

    /// <summary>The log says once for each claim that it has to wait.</summary>
    public bool IsHoldLogged { get; private set; }

    public bool IsStanding => m_targets.Count > 0;

    public void Begin(ISequence root)
    {
        End();
        Root = root;
    }

    public void Add(IBlockSequence offered) => m_targets.Add(offered);

    public bool Covers(IBlockSequence sequence) => m_targets.Contains(sequence);

    public void End()
    {
        m_targets.Clear();
        Root = null;
        IsHoldLogged = false;
    }

    public SequenceRequest? FindFirst()
    {
        foreach (var request in queue)
        {
            if (Covers(request.Sequence)) return request;
        }

        return null;
    }

    /// <param name="hindrance">What holds the request back; none if its flow has nothing to show.</param>
    public void LogHold(SequenceRequest request, SequenceExecutionCondition hindrance)
    {
        IsHoldLogged = true;
        string reason = hindrance == SequenceExecutionCondition.Allowed
            ? "CanExecuteSequence returned false"
            : $"blocked by {hindrance}";
        Log.Message($"[MainSequenceService] [{request.Sequence.Name}] ArmedTarget: {reason}; "
            + "holding the claim, queue continues by priority until it clears");
    }
}
