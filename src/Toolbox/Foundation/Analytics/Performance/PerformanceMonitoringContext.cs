namespace Foundation;

/// <summary>The contexts that a <see cref="PerformanceMonitorStarter"/> can monitor.</summary>
public static class PerformanceMonitoringContext
{
    public const string LEVEL = "level";
    public const string META = "meta";
    public const string MENU = "menu";
    public const string SHOP = "shop";
}
