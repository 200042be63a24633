namespace Foundation;

/// <summary>Watches the frame rate while its object is shown.</summary>
public sealed class PerformanceMonitorStarter : Component
{
    /// <summary>Names the place in the report, see <see cref="PerformanceMonitoringContext"/>.</summary>
    [Authored] public string Context { get; set; } = "";

    public override void OnEnable() => AppPerformanceMonitor.StartMonitoring(Context);

    public override void OnDisable() => AppPerformanceMonitor.EndMonitoring(Context);
}
