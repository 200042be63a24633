using Core.LiveOps;

namespace Core.Options;

/// <summary>What the rows of all events and offers share; see <see cref="LiveOpsRows{T}"/>.</summary>
public sealed partial class DebugOptions
{
    public static string DescribeConfigSource(LiveOpsConfigSource source, bool wasRemoteRejected) =>
        wasRemoteRejected ? $"{source} (remote rejected)" : $"{source}";

    static string HoursAndMinutes(long ms) => $"{ms / TimeSpan.MillisecondsPerHour}h {ms / TimeSpan.MillisecondsPerMinute % 60}m";
}
