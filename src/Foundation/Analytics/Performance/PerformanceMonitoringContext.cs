namespace Foundation;

/// <summary>Places that scenes can have watched with a <see cref="PerformanceMonitorStarter"/>.</summary>
public static class PerformanceMonitoringContext
{
    public const string LEVEL = "level";
    public const string META = "meta";
    public const string MENU = "menu";
    public const string SHOP = "shop";
}
