namespace Foundation;

/// <summary>
/// Keeps the player's analytics id apart from the save, so that it outlives a lost one, and knows the store's ids.
/// </summary>
public interface IAnalyticsPlugin
{
    /// <summary>Null or empty when none was set.</summary>
    string? GetTalvenId();

    void SetTalvenId(string talvenId);

    AppSetAnswer GetAppSetId();
}
