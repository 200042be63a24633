using Engine.Loop;
using Engine.Objects;

namespace Foundation.Tests;

/// <summary>Base of tests that run frames and store something, with a clock that moves only when it is told to.</summary>
public abstract class RuntimeTest : StorageTest
{
    const float FrameSeconds = 1 / 60f;

    protected RuntimeTest() => Time.Provider = Clock;

    protected ManualTimeProvider Clock { get; } = new(Repeatable.Noon);

    /// <summary>Simulates a new process at the same wall-clock time; unsaved data is lost.</summary>
    protected void Restart()
    {
        StartAgain();
        Time.Provider = Clock;
    }

    protected static T Start<T>() where T : Service<T>, new()
    {
        var service = DataAsset.Create<T>();
        service.PrepareSingletonInstance();
        service.OnCreate();
        return service;
    }

    /// <summary>Advances the frames and the wall clock together.</summary>
    protected void Play(float seconds)
    {
        for (int i = 0; i < seconds / FrameSeconds; i++)
        {
            Clock.Advance(TimeSpan.FromSeconds(FrameSeconds));
            FrameLoop.RunFrame(FrameSeconds);
        }
    }

    /// <summary>Runs frames until the condition holds, for work on other threads.</summary>
    /// <param name="condition">True once the work is done.</param>
    /// <param name="frameSeconds">Pass 0 where the game's own timeouts could expire on a busy machine.</param>
    protected static void RunUntil(Func<bool> condition, float frameSeconds = FrameSeconds) =>
        Patience.Until(condition, () => FrameLoop.RunFrame(frameSeconds));
}
