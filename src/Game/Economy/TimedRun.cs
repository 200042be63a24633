using System.Globalization;
using Engine.Loop;

namespace Core.Economy;

/// <summary>Consecutively granted minutes of a timed reward. They are reported as spent together when they expire.</summary>
static class TimedRun
{
    public static EconomyTransaction Closing(string source, DateTime endUtc) =>
        EconomyTransaction.For(source, PaymentMethod.Auto)
            .WithSourceId(endUtc.ToString("yyyy-MM-dd'T'HH:mm:ss'Z'", CultureInfo.InvariantCulture))
            .WithGameGuid(null);

    /// <summary>The end time of a countdown; now if it is unknown, as after damage to the save.</summary>
    public static DateTime EndTimeOrNow(string key)
    {
        try
        {
            var end = CountdownService.Instance.GetEndTime(key);
            if (end != DateTime.MinValue) return end;
        }
        catch (Exception exception) when (exception is InvalidOperationException or ArgumentOutOfRangeException)
        {
            Log.Warning($"The end of {key} is unknown: {exception.Message}");
        }

        return Time.UtcNow.UtcDateTime;
    }
}
