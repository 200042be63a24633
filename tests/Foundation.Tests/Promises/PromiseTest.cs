using Engine.Logging;
using Engine.Loop;
using Engine.Objects;

namespace Foundation.Tests.Promises;

/// <summary>
/// Base of tests that run frames: all state is reset at the start, and an unexpected problem in the log fails the test.
/// </summary>
[LeavesGameContext]
public abstract class PromiseTest : IDisposable
{
    readonly ILogHandler m_handlerBefore = EngineLog.Handler;
    readonly RecordedLog m_log = new();

    protected PromiseTest()
    {
        Repeatable.Begin();
        MainThread.Claim();
        StorageTest.PrepareServices();
        EngineLog.Handler = m_log;
        Time.Provider = Clock;
        RunFrames(1);
    }

    /// <summary>The wall clock, which only moves when the test advances it.</summary>
    protected ManualTimeProvider Clock { get; } = new(Repeatable.Noon);

    /// <summary>Notes that a test records while it runs.</summary>
    protected List<string> Notes { get; } = [];

    public virtual void Dispose()
    {
        FreshStart.Run();
        EngineLog.Handler = m_handlerBefore;
        GC.SuppressFinalize(this);
        m_log.ExpectNoProblems();
    }

    protected static void RunFrames(int count, float seconds = 1 / 60f)
    {
        for (var i = 0; i < count; i++) FrameLoop.RunFrame(seconds);
    }

    /// <summary>Runs frames until the condition holds, for work on other threads.</summary>
    protected static void RunUntil(Func<bool> condition) => Patience.Until(condition, static () => RunFrames(1));

    protected string TakeProblem() => Assert.Single(TakeProblems());

    protected string[] TakeProblems() => m_log.TakeProblems();
}
