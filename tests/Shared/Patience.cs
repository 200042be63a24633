using System.Diagnostics;

namespace Tests.Shared;

/// <summary>For tests that wait for another thread.</summary>
static class Patience
{
    /// <summary>Only there to end a test that hangs, so far beyond what a busy machine needs.</summary>
    public static readonly TimeSpan Limit = TimeSpan.FromMinutes(3);

    /// <summary>Fails the test if it never comes about.</summary>
    /// <param name="step">What the waiting thread does between two looks, such as a frame.</param>
    public static void Until(Func<bool> isDone, Action? step = null)
    {
        for (var waited = Stopwatch.StartNew(); !isDone(); Thread.Sleep(1))
        {
            Assert.True(waited.Elapsed < Limit, "It never came about.");
            step?.Invoke();
        }
    }
}
