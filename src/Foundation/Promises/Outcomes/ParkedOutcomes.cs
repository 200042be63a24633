using System.Diagnostics.CodeAnalysis;
using Engine.Loop;
using Foundation.Timing;

namespace Foundation.Promises;

/// <summary>
/// Outcomes of completed promises, each kept until everyone who held the promise has taken it. One that is not fetched
/// within half a minute is dropped, with a line in the log if somebody was expected to.
/// </summary>
sealed class ParkedOutcomes<T>
{
    const float TimeoutSeconds = 30;

    readonly Dictionary<Promise, Parked> m_parked = new(32);
    readonly string m_kind;

    /// <param name="kind">What they are called in the log.</param>
    public ParkedOutcomes(string kind)
    {
        m_kind = kind;
        PromiseResultCleaner.RegisterCallback(Clean);
        FreshStart.Add(m_parked.Clear);
    }

    public int Count => m_parked.Count;

    /// <param name="takers">0 keeps the outcome for whoever comes late.</param>
    public void Add(Promise promise, T outcome, int takers)
    {
        var parked = new Parked(outcome, takers, TimeUtility.UnscaledTime, DebugInfoOf(promise));
        if (!m_parked.TryAdd(promise, parked))
            Log.Exception(new PromiseException(
                $"Promise {m_kind} already exists. Existing {m_kind}: {m_parked[promise].Outcome}, new {m_kind}: {outcome}"));
    }

    public bool TryTake(Promise promise, [MaybeNullWhen(false)] out T outcome)
    {
        if (m_parked.Count == 0 || !m_parked.Remove(promise, out var parked))
        {
            outcome = default;
            return false;
        }
        if (parked.Takers != 1) m_parked.Add(promise, parked with { Takers = Math.Max(0, parked.Takers - 1) });
        outcome = parked.Outcome;
        return true;
    }

    void Clean()
    {
        if (m_parked.Count == 0) return;
        var now = TimeUtility.UnscaledTime;
        // Removing entries during enumeration is allowed for a dictionary.
        foreach (var (promise, parked) in m_parked)
        {
            // While the entry lives, a holder will still collect its outcome.
            if (now - parked.Time <= TimeoutSeconds || promise.Source!.IsValid(promise.Handle)) continue;
            m_parked.Remove(promise);
            if (parked.Takers == 0) continue;
            Log.Exception(new PromiseException(
                $"Promise {m_kind} for handle {promise.Handle} has timed out. " +
                $"{char.ToUpperInvariant(m_kind[0])}{m_kind[1..]}: {parked.Outcome}, AwaiterCount: {parked.Takers}. " +
                $"Debug info1: {DebugInfoOf(promise) ?? "none"}, debug info2: {parked.DebugInfo ?? "none_add"}"));
        }
    }

    static string? DebugInfoOf(Promise promise) => promise.Source!.GetDebugInfo(promise.Handle);

    readonly record struct Parked(T Outcome, int Takers, float Time, string? DebugInfo);
}
