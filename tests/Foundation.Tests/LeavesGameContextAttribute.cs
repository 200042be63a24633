using System.Reflection;
using Xunit.Sdk;

namespace Foundation.Tests;

/// <summary>
/// For classes whose constructor claims the game's main thread. The test runner waits for async work that a test started and
/// didn't await; in the game's synchronization context that work would need another frame, and none runs after the test.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class LeavesGameContextAttribute : BeforeAfterTestAttribute
{
    public override void Before(MethodInfo methodUnderTest) => SynchronizationContext.SetSynchronizationContext(null);
}
