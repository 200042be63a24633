namespace Foundation;

/// <summary>Keeps the id in memory only; for tests.</summary>
public sealed class MemoryAnalyticsPlugin : IAnalyticsPlugin
{
    string? m_talvenId;

    public string? GetTalvenId() => m_talvenId;

    public void SetTalvenId(string talvenId) => m_talvenId = talvenId;

    public AppSetAnswer GetAppSetId() => AppSetAnswer.None;
}
