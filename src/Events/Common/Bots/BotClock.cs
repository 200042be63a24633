namespace Core.LiveOps;

/// <summary>When simulated rivals may score: one after the other, and none in a round's last seconds.</summary>
public static class BotClock
{
    /// <summary>Their scores change only on these, counted from the round's start.</summary>
    public const long TickMs = 10 * TimeSpan.MillisecondsPerSecond;

    /// <summary>Each of so many rivals in a row has a tick of its own in every minute.</summary>
    const int TicksInUse = 5;

    /// <summary>The rival's minutes begin some seconds before the round's, and at others than the next one's.</summary>
    public static long StartOf(int rival, long roundStartMs) => roundStartMs - (1 + rival % TicksInUse) * TickMs;
}
