namespace DorvoBrumo.Ads;

/// <summary>What the engine did for one format between two shows.</summary>
sealed class CpmJourney(double startedAt)
{
    const int MaxJourneyEntries = 32;
    const int MaxDetailLength = 96;

    readonly List<string> m_entries = [];

    public int Omitted { get; private set; }
    public int Attempts { get; set; }
    public int Loads { get; set; }
    public int Failures { get; set; }
    public int FloorAttempts { get; set; }
    public int FloorViolations { get; set; }
    public int KeepEmpties { get; set; }

    public long ElapsedMs(double now) => (long)((now - startedAt) * 1000);

    public void Add(double now, int slot, string step, string detail)
    {
        string? cut = AdText.Cut(detail, MaxDetailLength);
        if (m_entries.Count == MaxJourneyEntries) Omitted++;
        else m_entries.Add($$"""{"t":{{ElapsedMs(now)}},"slot":{{slot}},"step":"{{step}}","detail":"{{cut}}"}""");
    }

    public string ToJson() => $"[{string.Join(',', m_entries)}]";
}
