using System.Numerics;
using Engine.Dynamics;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>What a toy touches: other toys, tables, or nothing while it flies.</summary>
sealed class ToyContacts(Obstacle toy)
{
    /// <summary>Squared acceleration below which toys aren't woken.</summary>
    const float LeastPush = 1e-4f;

    /// <summary>Of a toy's surface, against the table. The solver's own unrest stays below it.</summary>
    const float RestSpeed = 0.2f;

    const float SecondsToRest = 0.5f;

    static readonly Queue<Obstacle> s_queue = new();
    static readonly List<ToyContacts> s_riders = [];
    static int s_lastWalk;

    readonly HashSet<Obstacle> m_toys = [];
    readonly List<Platform> m_platforms = new(2);
    int m_touchingCount;
    double m_airborneSince;

    /// <summary>The balls that touch the toy, and those that were destroyed while they did.</summary>
    readonly List<Rigidbody?> m_balls = [];

    /// <summary>Where the toy stands on the moving table that takes it along.</summary>
    (Vector3 Position, Quaternion Rotation) m_place;

    /// <summary>Marks the last traversal of the contact graph that visited this toy.</summary>
    int m_visit;

    public bool IsTouchingAnything => m_touchingCount > 0;

    /// <summary>Adds a toy and all toys connected to it by contacts.</summary>
    public static void CollectGroup(Obstacle start, ISet<Obstacle> result)
    {
        s_queue.Clear();
        result.Add(start);
        s_queue.Enqueue(start);
        while (s_queue.TryDequeue(out var obstacle))
        {
            foreach (var next in obstacle.Contacts.m_toys)
            {
                if (next != null && result.Add(next)) s_queue.Enqueue(next);
            }
        }
    }

    /// <inheritdoc cref="Obstacle.StabilizeIsland"/>
    /// <param name="toys">All that there are.</param>
    public static void StabilizeIsland(
        List<Obstacle> toys, Platform platform, Vector3 push, Vector3 turnPush, Vector3 turn, Vector3 center)
    {
        s_lastWalk++;
        s_queue.Clear();
        s_riders.Clear();
        foreach (var obstacle in toys)
        {
            if (obstacle.Contacts.m_platforms.Contains(platform)) Visit(obstacle);
        }

        while (s_queue.TryDequeue(out var obstacle))
        {
            if (obstacle.Body != null && !obstacle.Body.IsKinematic) s_riders.Add(obstacle.Contacts);
            foreach (var next in obstacle.Contacts.m_toys)
            {
                if (next == null || next.Contacts.m_visit == s_lastWalk) continue;
                var platforms = next.Contacts.m_platforms;
                if (platforms.Count == 0 || platforms.Contains(platform)) Visit(next);
            }
        }

        bool areAtRest = AreAtRest(platform);
        foreach (var rider in s_riders)
        {
            if (areAtRest) rider.StandStill(platform);
            else rider.RideAlong(platform, push, turnPush, turn, center);
        }
    }

    /// <summary>
    /// The solver lets nothing fall asleep on a moving table, so high towers would sway until they fall. Instead, all toys there stand
    /// still once they have been calm for a while, until one of them is touched by a ball, moves or is gone.
    /// </summary>
    static bool AreAtRest(Platform platform)
    {
        bool areCalm = s_riders.Count == platform.Calm.Toys;
        foreach (var rider in s_riders) areCalm &= rider.IsCalmOn(platform);
        if (!areCalm) platform.Calm = (s_riders.Count, Time.PhysicsNow);
        return Time.PhysicsNow - platform.Calm.Since >= SecondsToRest;
    }

    static void Visit(Obstacle obstacle)
    {
        obstacle.Contacts.m_visit = s_lastWalk;
        s_queue.Enqueue(obstacle);
    }

    /// <summary>A ball moves the toy however softly it touches, and one that ends may have supported it.</summary>
    bool IsCalmOn(Platform platform)
    {
        var body = toy.Body!;
        float sway = Vector3.DistanceSquared(body.Velocity, platform.PointVelocity(body.WorldCenterOfMass))
            + Vector3.DistanceSquared(body.AngularVelocity, platform.AngularVelocity) / 4; // half a unit from the middle
        if (sway > RestSpeed * RestSpeed || m_balls.Exists(static ball => ball != null)) return false;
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

    void RideAlong(Platform platform, Vector3 push, Vector3 turnPush, Vector3 turn, Vector3 center)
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

    /// <summary>A steady pull on a toy that keeps its place would be lost. This lets it move, as a sleeping one would wake up.</summary>
    public void WakeUp() => m_place = default;

    /// <summary>From now on the toy counts as flying, until it touches something.</summary>
    public void BeginFlight() => m_airborneSince = Time.Now;

    /// <summary>
    /// True if the toy had been in the air for a while. One that is held still touches nothing, but doesn't fly. Balls don't
    /// count: they support nothing, and no contact-end is raised when they are destroyed.
    /// </summary>
    public bool BeginTouch(in Contact contact)
    {
        float least = LevelInPlay.Current != null ? LevelInPlay.Current.MidairMinAirborneTime : 0;
        bool wasFree = m_touchingCount == 0 && (toy.Body == null || !toy.Body.IsKinematic);
        if (IsBall(contact)) m_balls.Add(contact.OtherBody);
        else m_touchingCount++;
        return wasFree && Time.Now - m_airborneSince >= least;
    }

    /// <summary>Remembers the toy or the table that was touched.</summary>
    public void Meet(in Contact contact)
    {
        if (contact.Other.Owner.Layer == Obstacle.ObstacleLayer)
        {
            if (!Obstacle.MaintainContactGraph || contact.OtherBody == null) return;
            var other = contact.OtherBody.Get<Obstacle>();
            if (other != null && other != toy) m_toys.Add(other);
        }
        else if (Platform.FromRigidbody(contact.OtherBody, out var platform)) m_platforms.Add(platform);
    }

    public void Part(in Contact contact)
    {
        if (IsBall(contact)) m_balls.Remove(contact.OtherBody);
        else EndTouch();
        if (contact.OtherBody == null) return;
        var other = contact.OtherBody.Get<Obstacle>();
        if (other != null) m_toys.Remove(other);
        if (Platform.FromRigidbody(contact.OtherBody, out var platform)) m_platforms.Remove(platform);
    }

    /// <summary>No contact-end is raised when a body is destroyed, so the neighbours are updated here.</summary>
    public void LeaveNeighbours()
    {
        foreach (var other in m_toys)
        {
            if (other == null) continue;
            other.Contacts.m_toys.Remove(toy);
            other.Contacts.EndTouch();
        }

        m_toys.Clear();
    }

    public void ForgetToys() => m_toys.Clear();

    public void Reset()
    {
        m_touchingCount = 0;
        BeginFlight();
        m_toys.Clear();
        m_platforms.Clear();
        m_balls.Clear();
    }

    static bool IsBall(in Contact contact) => Impact.OtherOf(contact).Tag == "Ball";

    void EndTouch()
    {
        if (m_touchingCount > 0 && --m_touchingCount == 0) BeginFlight();
    }
}
