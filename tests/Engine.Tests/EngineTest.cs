using Engine.Logging;
using Engine.Loop;

namespace Engine.Tests;

/// <summary>
/// Base of tests that use the engine's shared state: it is reset for each test, and a logged error fails the test.
/// </summary>
public abstract class EngineTest : IDisposable
{
    protected const double FrameSeconds = 1.0 / 60;

    protected EngineTest()
    {
        Repeatable.Begin();
        MainThread.Claim();
        EngineLog.Handler = Log;
    }

    internal RecordedLog Log { get; } = new();

    public virtual void Dispose()
    {
        Repeatable.Forget();
        App.ContentFolder = "";
        GC.SuppressFinalize(this);
        Log.ExpectNoProblems();
    }

    protected static void RunFrames(int count, double seconds = FrameSeconds)
    {
        for (int i = 0; i < count; i++) FrameLoop.RunFrame(seconds);
    }

    /// <summary>Returns and clears the logged problems, so that expected ones don't fail the test.</summary>
    protected string[] TakeProblems() => Log.TakeProblems();
}
