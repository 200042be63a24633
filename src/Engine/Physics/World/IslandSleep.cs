using System.Runtime.CompilerServices;
using Jitter2.Collision;
using Jitter2.Dynamics;

namespace Engine.Physics;

/// <summary>
/// Keeps a pushed or moved body awake. The solver decides at the end of a step which islands fall asleep in the next one, and
/// would include bodies that were disturbed since: they would hang in the air.
/// </summary>
static class IslandSleep
{
    public static void KeepAwake(RigidBody body)
    {
        if (QuietSeconds(body) == 0 && body.MotionType != MotionType.Static) StaysAwake(body.Island) = true;
    }

    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "InternalSleepTime")]
    static extern ref float QuietSeconds(RigidBody body);

    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "MarkedAsActive")]
    static extern ref bool StaysAwake(Island island);
}
