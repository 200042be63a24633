namespace Foundation;

/// <summary>Forgets the id with the process: for tests.</summary>
public sealed class MemoryAnalyticsPlugin : IAnalyticsPlugin
{
    string? m_talvenId;

    public string? GetTalvenId() => m_talvenId;

    public void SetTalvenId(string talvenId) => m_talvenId = talvenId;

    public AppSetAnswer GetAppSetId() => AppSetAnswer.None;
}
