using Core.Texts;

namespace Core.UI;

/// <summary>The time to the next life, or to the end of unlimited lives, as on a clock: "09:59", "01:02:05".</summary>
public static class LifeTimeText
{
    /// <summary>Rounded up, so that the text never reads 00:00 while time remains.</summary>
    public static string Of(long remainingMs) => DurationFormat.Clock((remainingMs + 999) / 1000);
}
