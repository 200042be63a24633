using System.Diagnostics.CodeAnalysis;
using Foundation.Timing;

namespace Foundation.Promises;

/// <summary>
/// Outcomes of completed promises, each kept until everyone who held the promise has taken it. One that is not fetched
/// within half a minute is dropped, with a line in the log.
/// </summary>
/// <param name="kind">What they are called in the log.</param>
sealed class ParkedOutcomes<T>(string kind)
{
    const float TimeoutSeconds = 30;

    readonly Dictionary<PromiseHandle, Parked> m_parked = new(32);

    public int Count => m_parked.Count;

    public void Add(PromiseHandle handle, PromiseSource source, T outcome, int takers)
    {
        var parked = new Parked(outcome, takers, TimeUtility.RealtimeSinceStartup, source, source.GetDebugInfo(handle));
        if (!m_parked.TryAdd(handle, parked))
            PromiseLog.Exception(new PromiseException(
                $"Promise {kind} already exists. Existing {kind}: {m_parked[handle].Outcome}, new {kind}: {outcome}"));
    }

    public bool TryTake(PromiseHandle handle, [MaybeNullWhen(false)] out T outcome)
    {
        if (m_parked.Count == 0 || !m_parked.TryGetValue(handle, out var parked))
        {
            outcome = default;
            return false;
        }
        if (parked.Takers > 1) m_parked[handle] = parked with { Takers = parked.Takers - 1 };
        else m_parked.Remove(handle);
        outcome = parked.Outcome;
        return true;
    }

    public void Clean()
    {
        if (m_parked.Count == 0) return;
        var now = TimeUtility.RealtimeSinceStartup;
        // A dictionary may lose entries while it is walked.
        foreach (var (handle, parked) in m_parked)
        {
            if (now - parked.Time <= TimeoutSeconds) continue;
            m_parked.Remove(handle);
            PromiseLog.Exception(new PromiseException(
                $"Promise {kind} for handle {handle} has timed out. Outcome: {parked.Outcome}, AwaiterCount: {parked.Takers}. " +
                $"Debug info1: {parked.Source.GetDebugInfo(handle) ?? "none"}, debug info2: {parked.DebugInfo ?? "none_add"}"));
        }
    }

    readonly record struct Parked(T Outcome, int Takers, float Time, PromiseSource Source, string? DebugInfo);
}
