using System.Numerics;
using Engine.Dynamics;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>
/// How a toy stands on a table that moves. The solver lets nothing fall asleep there, so high towers would sway until they fall.
/// Instead, all toys on the table keep their places once they have been calm for a while, until one of them is touched by a ball,
/// moves or is gone.
/// </summary>
sealed class TableRide(Obstacle toy)
{
    /// <summary>Squared acceleration below which toys aren't woken.</summary>
    const float LeastPush = 1e-4f;

    /// <summary>Of a toy's surface, against the table. The solver's own unrest stays below it.</summary>
    const float RestSpeed = 0.2f;

    const float SecondsToRest = 0.5f;

    static readonly List<Obstacle> s_riders = [];

    /// <summary>Where on the table the toy stands.</summary>
    (Vector3 Position, Quaternion Rotation) m_place;

    /// <inheritdoc cref="Obstacle.StabilizeIsland"/>
    /// <param name="toys">All that there are.</param>
    public static void TakeAlong(List<Obstacle> toys, Platform platform, Vector3 push, Vector3 turnPush, Vector3 turn, Vector3 center)
    {
        s_riders.Clear();
        ToyContacts.CollectRiders(toys, platform, s_riders);
        s_riders.RemoveAll(static rider => rider.Body == null || rider.Body.IsKinematic);
        bool areAtRest = AreAtRest(platform);
        foreach (var rider in s_riders)
        {
            if (areAtRest) rider.Ride.StandStill(platform);
            else rider.Ride.Move(platform, push, turnPush, turn, center);
        }
    }

    /// <summary>A steady pull on a toy that keeps its place would be lost. This lets it move, as a sleeping one would wake up.</summary>
    public void WakeUp() => m_place = default;

    static bool AreAtRest(Platform platform)
    {
        bool areCalm = s_riders.Count == platform.Calm.Toys && !platform.IsTilting;
        foreach (var rider in s_riders) areCalm &= rider.Ride.IsCalmOn(platform);
        if (!areCalm) platform.Calm = (s_riders.Count, Time.PhysicsNow);
        return Time.PhysicsNow - platform.Calm.Since >= SecondsToRest;
    }

    /// <summary>
    /// A ball moves the toy however softly it touches, and one that ends may have supported it, also while the physics stood still.
    /// </summary>
    bool IsCalmOn(Platform platform)
    {
        var body = toy.Body!;
        float sway = Vector3.DistanceSquared(body.Velocity, platform.PointVelocity(body.WorldCenterOfMass))
            + Vector3.DistanceSquared(body.AngularVelocity, platform.AngularVelocity) / 4; // half a unit from the middle
        if (sway > RestSpeed * RestSpeed || toy.Contacts.TakeBallTouch()) return false;
        // Not so if it was woken, after a time in which the table needed no help, or if another moving table takes it along, too.
        var (position, rotation) = PlaceOn(platform);
        return Vector3.Distance(position, m_place.Position) + (rotation - m_place.Rotation).Length() < RestSpeed * Time.PhysicsStep;
    }

    (Vector3 Position, Quaternion Rotation) PlaceOn(Platform platform)
    {
        var toTable = Quaternion.Conjugate(platform.FrameRotation);
        var body = toy.Body!;
        return (Vector3.Transform(body.WorldCenterOfMass - platform.FramePosition, toTable), toTable * body.Rotation);
    }

    void StandStill(Platform platform)
    {
        var body = toy.Body!;
        var center = platform.FramePosition + Vector3.Transform(m_place.Position, platform.FrameRotation);
        body.ShiftTo(center, platform.FrameRotation * m_place.Rotation);
        (body.Velocity, body.AngularVelocity) = (platform.PointVelocity(center), platform.AngularVelocity);
    }

    /// <summary>Gives the toy the table's changes of speed.</summary>
    void Move(Platform platform, Vector3 push, Vector3 turnPush, Vector3 turn, Vector3 center)
    {
        m_place = PlaceOn(platform);
        var body = toy.Body!;
        var arm = body.WorldCenterOfMass - center;
        var inward = Vector3.Cross(turn, Vector3.Cross(turn, arm));
        // A step takes the toy along the tangent. Uncorrected, it creeps outwards until a damaged tower falls by itself.
        body.Shift(inward * (Time.PhysicsStep * Time.PhysicsStep / 2));
        var acceleration = push + Vector3.Cross(turnPush, arm) + inward;
        if (acceleration.LengthSquared() > LeastPush) body.AddForce(acceleration, ForceMode.Acceleration);
    }
}
