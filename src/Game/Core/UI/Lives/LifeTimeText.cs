namespace Core.UI;

/// <summary>The time to the next life, or to the end of unlimited lives, as on a clock: "09:59", "01:02:05".</summary>
public static class LifeTimeText
{
    /// <summary>One second is added, so that the text never reads 00:00 while time remains.</summary>
    public static string Of(long remainingMs)
    {
        long seconds = remainingMs / 1000 + 1;
        var text = StringBuilderPool.Get();
        if (seconds >= 3600) text.AppendFast(seconds / 3600, 2).Append(':');
        text.AppendFast(seconds % 3600 / 60, 2).Append(':').AppendFast(seconds % 60, 2);
        return StringBuilderPool.GetStringAndRelease(text);
    }
}
