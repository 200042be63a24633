using System.Collections.Concurrent;

namespace Server;

/// <summary>Fault injection for the server. A call is named by its hub method, or by its path, such as "/auth/install".</summary>
public sealed class Faults(TimeProvider clock)
{
    readonly ConcurrentDictionary<string, bool> m_toDrop = [];
    readonly ConcurrentDictionary<string, bool> m_toWithhold = [];
    readonly ConcurrentDictionary<string, Exception> m_toFail = [];

    /// <summary>One for each name: calls that travel side by side arrive in any order, which must not decide who fails.</summary>
    readonly ConcurrentDictionary<string, Random> m_dice = [];

    int m_heldAnswers;
    (int Seed, double Share)? m_atRandom;
    volatile string? m_lastCall;

    public bool IsAway { get; internal set; }

    /// <summary>Measured by the server's clock. A call takes effect at once; only its response is delayed.</summary>
    public TimeSpan Delay { get; set; }

    /// <summary>An answer is being delayed right now.</summary>
    public bool IsHolding => m_heldAnswers > 0;

    /// <summary>The next such call takes effect, and the connection breaks before it is answered.</summary>
    public void DropNextAnswer(string call) => m_toDrop[call] = true;

    /// <summary>The next such call takes effect and is never answered, while the connection stays.</summary>
    public void WithholdNextAnswer(string call) => m_toWithhold[call] = true;

    /// <summary>The next such call of the hub is answered with one of the <see cref="GameExceptions"/>.</summary>
    public void RefuseNext(string call, int errorCode) => m_toFail[call] = new GameException(errorCode);

    /// <summary>The next such call of the hub throws at its caller; the connection stays.</summary>
    public void CrashNext(string call) => m_toFail[call] = new InvalidOperationException("The server was told to crash.");

    /// <summary>This fraction of all calls crashes, and as many lose their response.</summary>
    public void FailAtRandom(int seed, double share)
    {
        m_atRandom = (seed, share);
        m_dice.Clear();
    }

    /// <summary>The next such call is answered; from then on nobody can connect.</summary>
    public void LeaveAfter(string call) => m_lastCall = call;

    public void Clear()
    {
        (IsAway, Delay, m_atRandom, m_lastCall) = (false, TimeSpan.Zero, null, null);
        m_toDrop.Clear();
        m_toWithhold.Clear();
        m_toFail.Clear();
    }

    internal void ThrowIfDue(string call)
    {
        if (m_toFail.TryRemove(call, out var failure)) throw failure;
        if (IsUnlucky(call)) throw new InvalidOperationException("The server crashed at random.");
    }

    /// <summary>False if the response is to be dropped.</summary>
    internal async Task<bool> BeforeAnswerAsync(string call, CancellationToken callerGone)
    {
        if (m_lastCall == call) (IsAway, m_lastCall) = (true, null);
        if (m_toDrop.TryRemove(call, out _) || IsUnlucky(call)) return false;
        var length = m_toWithhold.TryRemove(call, out _) ? Timeout.InfiniteTimeSpan : Delay;
        if (length == TimeSpan.Zero) return true;
        var delay = Task.Delay(length, clock, callerGone);
        Interlocked.Increment(ref m_heldAnswers);
        try { await delay; }
        finally { Interlocked.Decrement(ref m_heldAnswers); }
        return true;
    }

    bool IsUnlucky(string call)
    {
        if (m_atRandom is not var (seed, share)) return false;
        var dice = m_dice.GetOrAdd(call, name => new Random(name.Aggregate(seed, (hash, letter) => hash * 31 + letter)));
        lock (dice) return dice.NextDouble() < share;
    }
}
