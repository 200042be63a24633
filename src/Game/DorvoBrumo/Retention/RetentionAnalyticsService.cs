namespace DorvoBrumo.Retention;

/// <summary>Measures how long players stay. Nothing is measured yet.</summary>
public sealed class RetentionAnalyticsService : Service<RetentionAnalyticsService>
{
    /// <summary>The first run of a fresh install.</summary>
    public static bool IsFirstLaunch => false;

    /// <summary>Tells once an install that the player got this far.</summary>
    public void SendMarkerOnce(string markerName) { }
}
