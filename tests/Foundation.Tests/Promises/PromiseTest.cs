namespace Foundation.Tests.Promises;

/// <summary>Base of tests that run frames, with a few promises to try.</summary>
public abstract class PromiseTest : RuntimeTest
{
    protected PromiseTest() => RunFrames(1);

    /// <summary>Notes that a test records while it runs.</summary>
    protected List<string> Notes { get; } = [];

    protected string TakeProblem() => Assert.Single(TakeProblems());

    protected static async Promise<int> SevenAsync()
    {
        await Promise.NextFrame();
        return 7;
    }

    protected static async Promise FailAsync()
    {
        await Promise.NextFrame();
        throw new FormatException();
    }
}
