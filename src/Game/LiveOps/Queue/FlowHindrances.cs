using Foundation.Sequences;

namespace Core.LiveOps;

/// <summary>Answers testers who miss a popup. It looks at the queue and at the flow, and changes neither.</summary>
sealed class FlowHindrances(MainSequenceService queue)
{
    /// <summary>All that keeps a flow from opening now, in words.</summary>
    public string Describe(MenuFlow flow)
    {
        if (flow.Attached is not { } attached) return "nothing is attached to it yet";
        if (ReferenceEquals(attached, queue.ExecutingSequence)) return "it is running";

        string? refusal = RefusalOf(attached);
        var reasons = Find(flow.HeldBackBy).ToList();
        if (refusal != null) reasons.Insert(0, refusal);
        else if (!queue.IsQueued(attached)) reasons.Add(WhyNotOffered(flow, attached));
        return reasons.Count > 0 ? string.Join("; ", reasons) : "nothing: it opens next, or after a flow of lower priority";
    }

    static string? RefusalOf(BlockSequence attached)
    {
        try { return LiveOpsAssetService.Peek(attached.FindRefusal); }
        catch (Exception exception) { return $"its own test fails: {exception.Message}"; }
    }

    /// <summary>What the whole queue or flows with these conditions wait for.</summary>
    IEnumerable<string> Find(SequenceExecutionCondition conditions)
    {
        if (queue.ExecutingSequence != null) yield return $"{queue.ExecutingSequence.Name} is running";
        if (queue.IsPaused) yield return "the play popup is open";
        foreach (var condition in Enum.GetValues<SequenceExecutionCondition>())
        {
            if (condition != SequenceExecutionCondition.Allowed
                && queue.CheckSequenceExecutionConditions(conditions & condition) == condition)
                yield return MenuConditions.Describe(condition);
        }
    }

    /// <summary>Why a flow that is due isn't queued.</summary>
    string WhyNotOffered(MenuFlow flow, ISequence attached)
    {
        if (queue.IsInitialPhase && queue.HasRoomFor(attached))
            return "before the first level, flows are offered only at the game's start";
        if (!flow.OfferedAt.Contains(queue.KindOfReturn))
        {
            string moments = flow.OfferedAt.Count > 0 ? string.Join(", ", flow.OfferedAt) : "no moment";
            return $"this return to the menu is a {queue.KindOfReturn}, and its file names {moments}";
        }

        return queue.HasRoomFor(attached)
            ? "it wasn't due when it was last offered, and waits for the next return from a level"
            : $"on this visit, the menu has shown {queue.MenuLoopShows} of {queue.MaxMenuLoopShows} flows";
    }
}
