namespace Foundation;

/// <summary>Measures the frames of what the player is doing, for reports. Nothing is measured yet.</summary>
public static class AppPerformanceMonitor
{
    public static void StartMonitoring(string context) { }

    public static void PauseMonitoring() { }

    public static void ResumeMonitoring() { }
}
