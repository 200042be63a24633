using Engine.Device;
using Engine.Loop;
using Engine.Maths;

namespace Tests.Shared;

/// <summary>Makes every run of a test the same, whatever the date, the machine's load and the tests before it.</summary>
static class Repeatable
{
    public static readonly DateTimeOffset Noon = new(2025, 6, 1, 12, 0, 0, TimeSpan.Zero);

    /// <summary>A fresh engine on a fresh machine, with seeded random numbers and a clock that stands still.</summary>
    public static void Begin()
    {
        Restart();
        Platform.Reset();
        Rng.Shared = new Rng(1);
    }

    /// <summary>The static state of a new process.</summary>
    public static void Forget()
    {
        FreshStart.Run();
        StaticState.PutBack();
    }

    /// <summary>As a new process within a test, whose random numbers don't repeat those of the last one.</summary>
    public static void Restart()
    {
        Forget();
        Time.Provider = new ManualTimeProvider(Noon);
    }
}
