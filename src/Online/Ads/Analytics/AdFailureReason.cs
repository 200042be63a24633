/*
 * Gives the failure events a readable reason for a numeric code.
 */
namespace DorvoBrumo.Ads;

/// <summary>The SDK's error codes in words.</summary>
public static class AdFailureReason
{
    /// <summary>
    /// Specific codes must precede the &lt; 0 arm; null ends as "unknown".
    /// </summary>
    public static string From(int? code) => code switch
    {
        AdError.NoFill => "no_fill",
        -1000 or -1009 => "no_network",
        -1001 => "timeout",
        AdError.NotReady => "not_ready",
        -23 => "already_showing",
        < 0 => "internal",
        _ => "unknown",
    };
}
