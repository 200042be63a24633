using System.Numerics;

namespace Engine.Physics;

public sealed partial class Rigidbody
{
    /// <summary>Where the physics has the object, which may be drawn up to a step behind. Setting it teleports.</summary>
    public Vector3 Position { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }

    public Quaternion Rotation { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }

    /// <summary>Of the centre of mass. A kinematic body has the velocity of its last move.</summary>
    public Vector3 Velocity { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }

    /// <summary>In radians a second.</summary>
    public Vector3 AngularVelocity { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }

    public bool IsSleeping => throw new NotImplementedException();

    /// <summary>Takes a kinematic body to a place during the next step, pushing what it meets on the way.</summary>
    public void MoveTo(Vector3 position, Quaternion rotation) => throw new NotImplementedException();

    public void MoveTo(Vector3 position) => throw new NotImplementedException();

    public void TurnTo(Quaternion rotation) => throw new NotImplementedException();

    /// <summary>The velocity of the point of the body that is there now.</summary>
    public Vector3 VelocityAt(Vector3 worldPoint) => throw new NotImplementedException();

    public void AddForce(Vector3 force, ForceMode mode = ForceMode.Force) => throw new NotImplementedException();

    /// <summary>A push at a point of the world, which also turns the body.</summary>
    public void AddForceAt(Vector3 force, Vector3 worldPoint, ForceMode mode = ForceMode.Force) => throw new NotImplementedException();

    public void AddTorque(Vector3 torque, ForceMode mode = ForceMode.Force) => throw new NotImplementedException();

    /// <summary>
    /// Pushes the body away from a point, less the farther its surface is, down to nothing at the radius. The push comes
    /// from as far below the point as <paramref name="upwards"/> says, which throws things up.
    /// </summary>
    public void AddExplosion(float force, Vector3 center, float radius, float upwards = 0, ForceMode mode = ForceMode.Impulse) =>
        throw new NotImplementedException();

    /// <summary>Stops the body until something touches or pushes it.</summary>
    public void Sleep() => throw new NotImplementedException();

    public void WakeUp() => throw new NotImplementedException();
}
