using System.Globalization;
using Engine.Logging;
using Engine.Loop;

namespace Core.Economy;

/// <summary>Minutes of something, granted one after another. They are given back together when their time is up.</summary>
static class TimedRun
{
    public static EconomyTransaction Closing(string source, DateTime endUtc) =>
        EconomyTransaction.For(source, PaymentMethod.Auto)
            .WithSourceId(endUtc.ToString("yyyy-MM-dd'T'HH:mm:ss'Z'", CultureInfo.InvariantCulture))
            .WithGameGuid(null);

    /// <summary>When a countdown ends or has ended. One that can't tell, as after damage to the save, ends now.</summary>
    public static DateTime EndTimeOrNow(string key)
    {
        try
        {
            var end = CountdownService.Instance.GetEndTime(key);
            if (end != DateTime.MinValue) return end;
        }
        catch (Exception exception) when (exception is InvalidOperationException or ArgumentOutOfRangeException)
        {
            EngineLog.Warning($"The end of {key} is unknown: {exception.Message}");
        }

        return Time.UtcNow.UtcDateTime;
    }
}
