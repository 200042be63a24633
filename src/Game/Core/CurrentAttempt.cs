namespace Core;

/// <summary>The attempt at a level that is running, for the layers below the level: economy, lives, ads.</summary>
public static class CurrentAttempt
{
    /// <summary>Null between attempts.</summary>
    public static string? Id { get; internal set; }

    /// <summary>The attempt that was won last. Stored with the win, and so synced like all that it changes.</summary>
    public static string LastWonId
    {
        get => Config.Get("last_won_attempt", "");
        internal set => Config.Set("last_won_attempt", value, ConfigFlags.Synced);
    }
}
