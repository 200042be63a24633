namespace DorvoBrumo.Backend;

/// <summary>
/// Chooses between the server's main host and its relay, for the hub and for the identity requests alike. It switches on the
/// server's instruction, a debug switch, or two stalls in a row. Main thread only.
/// </summary>
public sealed class BackendRoute(
    string? mainHubUrl, string? relayHubUrl, bool serverSaysRelay, bool forced, bool fallbackEnabled, int stallSeconds)
{
    const int StallsToSwitch = 2;
    const int MaxStallSeconds = 20;

    readonly int[] m_stalls = new int[2];
    CancellationTokenSource m_hostChanged = new();
    bool m_serverSaysRelay = serverSaysRelay;
    int m_stallSwitches;

    /// <summary>
    /// Whether stalls have switched to the relay or back. Overrides the server's instruction until the program ends.
    /// </summary>
    bool? m_launchChoice;

    public enum Channel
    {
        Hub = 0,
        Rest = 1,
    }

    /// <summary>Raised with whether the relay is now in use, and why: "server", "debug" or "stall".</summary>
    public event Action<bool, string>? HostChanged;

    public event Action<bool>? ServerAnswerChanged;

    public string RelayHubUrl { get; } = relayHubUrl ?? "";

    public bool HasRelay => RelayHubUrl.Length > 0;

    public bool Forced { get; private set; } = forced;

    public bool UsesRelay => HasRelay && (Forced || (m_launchChoice ?? m_serverSaysRelay));

    public string HubUrl => UsesRelay ? RelayHubUrl : mainHubUrl ?? "";

    /// <summary>Cancelled at the next change of host.</summary>
    public CancellationToken HostChangedToken => m_hostChanged.Token;

    /// <summary>Grows once both hosts have stalled: then the network is slow, not the host.</summary>
    public TimeSpan StallTimeout =>
        TimeSpan.FromSeconds(Math.Min(MaxStallSeconds, (long)Math.Max(1, stallSeconds) << Math.Min(m_stallSwitches / 2, 3)));

    public static string NameOf(bool onRelay) => onRelay ? "relay" : "main";

    public string GetHubUrl(out bool onRelay)
    {
        onRelay = UsesRelay;
        return HubUrl;
    }

    public void OnServerAnswer(bool useRelay)
    {
        if (useRelay == m_serverSaysRelay) return;
        bool before = UsesRelay;
        m_serverSaysRelay = useRelay;
        Listeners.Notify(ServerAnswerChanged, useRelay);
        if (UsesRelay != before) SwapHost("server");
    }

    public void SetForced(bool isForced)
    {
        bool before = UsesRelay;
        Forced = isForced;
        if (UsesRelay != before) SwapHost("debug");
    }

    public void ReportAnswered(Channel channel, bool onRelay)
    {
        if (onRelay == UsesRelay) m_stalls[(int)channel] = 0;
    }

    public void ReportStall(Channel channel, bool onRelay)
    {
        if (onRelay != UsesRelay || ++m_stalls[(int)channel] < StallsToSwitch) return;
        Array.Clear(m_stalls);
        if (Forced || !(onRelay || HasRelay && (fallbackEnabled || m_serverSaysRelay))) return;
        m_launchChoice = !onRelay;
        m_stallSwitches++;
        SwapHost("stall");
    }

    /// <summary>Counts against the relay only: a main host that fails outright most likely means no network at all.</summary>
    public void ReportFailure(Channel channel, bool onRelay)
    {
        if (onRelay) ReportStall(channel, onRelay);
    }

    public string Describe()
    {
        string reason = !HasRelay ? "no relay configured"
            : Forced ? "forced"
            : m_launchChoice != null ? "stall fallback"
            : m_serverSaysRelay ? "server"
            : "default";
        return $"{NameOf(UsesRelay)} ({reason}), server says {NameOf(m_serverSaysRelay)}, "
            + $"stalls hub {m_stalls[(int)Channel.Hub]} auth {m_stalls[(int)Channel.Rest]}, "
            + $"stall after {StallTimeout.TotalSeconds}s{(fallbackEnabled ? "" : ", fallback off")}";
    }

    void SwapHost(string reason)
    {
        Array.Clear(m_stalls);
        var previous = m_hostChanged;
        m_hostChanged = new CancellationTokenSource();
        try { previous.Cancel(); }
        finally { Listeners.Notify(HostChanged, UsesRelay, reason); }
    }
}
