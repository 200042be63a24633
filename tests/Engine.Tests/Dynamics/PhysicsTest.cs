/*
 * Gives the physics tests a common world: the constructor sets the step and the gravity before
 * each test, and the helpers place floors, boxes and balls and run time in whole steps. The
 * expected numbers in the derived tests rest on these settings, so changing the step, the gravity
 * or the default sizes shifts them.
 */
using System.Numerics;
using Engine.Dynamics;
using Engine.Loop;
using Engine.Objects;

namespace Engine.Tests.Dynamics;

/// <summary>
/// Base of the physics tests: one step a frame, the game's strong gravity, and a few things to put into the world.
/// </summary>
public abstract class PhysicsTest : EngineTest
{
    protected const float Step = 1 / 60f;

    protected PhysicsTest()
    {
        Time.PhysicsStep = Step;
        Physics.Gravity = new Vector3(0, -24, 0);
    }

    /// <summary>
    /// Rounds, because a quotient such as 0.25 / Step may come out just below 15, and the cast
    /// alone would drop a step.
    /// </summary>
    protected static void RunSeconds(float seconds) => RunFrames((int)MathF.Round(seconds / Step));

    /// <summary>Scenery whose top lies at a height.</summary>
    protected static BoxCollider Floor(float top = 0)
    {
        // The slab is 1 thick, so its centre lies half a unit below the wanted top.
        var floor = new SceneObject("floor") { LocalPosition = new Vector3(0, top - 0.5f, 0) }.Add<BoxCollider>();
        floor.Size = new Vector3(60, 1, 60);
        return floor;
    }

    protected static Rigidbody Box(Vector3 position, float size = 1, SceneObject? parent = null)
    {
        var body = Body<BoxCollider>("box", position, parent, out var collider);
        collider.Size = new Vector3(size);
        return body;
    }

    protected static Rigidbody Ball(Vector3 position, float radius = 0.5f)
    {
        var body = Body<SphereCollider>("ball", position, null, out var collider);
        collider.Radius = radius;
        return body;
    }

    protected static Rigidbody Can(Vector3 position) => Body<CylinderCollider>("can", position, null, out _);

    /// <summary>
    /// The limit itself still passes, so a tolerance of 0 asks for an exact match. A NaN in either
    /// vector fails.
    /// </summary>
    protected static void AssertNear(Vector3 expected, Vector3 actual, float tolerance = 0.01f) =>
        Assert.True(Vector3.Distance(expected, actual) <= tolerance, $"expected {expected}, got {actual}");

    static Rigidbody Body<T>(string name, Vector3 position, SceneObject? parent, out T collider) where T : Collider, new()
    {
        var o = new SceneObject(name, parent) { LocalPosition = position };
        collider = o.Add<T>();
        return o.Add<Rigidbody>();
    }
}
