namespace Core.Options;

/// <summary>
/// The rows that an event or offer adds to the developers' options panel: the panel finds each class that derives from this one.
/// </summary>
public abstract class FeatureOptions
{
    /// <summary>One of each, looked for wherever there are services.</summary>
    internal static IEnumerable<FeatureOptions> CreateAll() =>
        from assembly in Service.Services.Select(static service => service.GetType().Assembly).Distinct()
        from type in assembly.GetTypes()
        where type.IsSubclassOf(typeof(FeatureOptions))
        select (FeatureOptions)Activator.CreateInstance(type)!;

    protected static string HoursAndMinutes(long ms) =>
        $"{ms / TimeSpan.MillisecondsPerHour}h {ms / TimeSpan.MillisecondsPerMinute % 60}m";
}
