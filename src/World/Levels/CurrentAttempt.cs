namespace Core;

/// <summary>The attempt at a level that is running, for the layers below the level: economy, lives, ads.</summary>
public static class CurrentAttempt
{
    /// <summary>Null between attempts.</summary>
    public static string? Id { get; internal set; }
}
