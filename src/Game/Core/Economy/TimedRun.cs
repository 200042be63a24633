using System.Globalization;

namespace Core.Economy;

/// <summary>Minutes of something that were granted one after another. They are given back together when their time is up.</summary>
static class TimedRun
{
    public static EconomyTransaction Closing(string source, DateTime endUtc) =>
        EconomyTransaction.For(source, PaymentMethod.Auto)
            .WithSourceId(endUtc.ToString("yyyy-MM-dd'T'HH:mm:ss'Z'", CultureInfo.InvariantCulture))
            .WithGameGuid(null);
}
