using System.Reflection;
using Xunit.Sdk;

namespace Foundation.Tests;

/// <summary>
/// For classes whose constructor claims the game's main thread. The test runner waits for what a test has begun and not
/// awaited; in the game's context it would go on in the next frame, and none comes after the test.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class LeavesGameContextAttribute : BeforeAfterTestAttribute
{
    public override void Before(MethodInfo methodUnderTest) => SynchronizationContext.SetSynchronizationContext(null);
}
