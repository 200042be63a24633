using System.Numerics;
using Engine.Dynamics;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>What a toy touches: other toys, tables, or nothing while it flies.</summary>
sealed class ToyContacts(Obstacle toy)
{
    /// <summary>Squared acceleration below which toys aren't woken.</summary>
    const float LeastPush = 1e-4f;

    /// <summary>In units and in radians a second, against the table.</summary>
    const float RestSpeed = 0.2f;

    const float SecondsToRest = 0.5f;

    static readonly Queue<Obstacle> s_queue = new();
    static readonly List<Rigidbody> s_riders = [];
    static int s_lastWalk;

    readonly HashSet<Obstacle> m_toys = [];
    readonly List<Platform> m_platforms = new(2);
    int m_touchingCount;
    double m_airborneSince;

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
            var body = obstacle.Body;
            if (body != null && !body.IsKinematic) s_riders.Add(body);
            foreach (var next in obstacle.Contacts.m_toys)
            {
                if (next == null || next.Contacts.m_visit == s_lastWalk) continue;
                var platforms = next.Contacts.m_platforms;
                if (platforms.Count == 0 || platforms.Contains(platform)) Visit(next);
            }
        }

        Rest(platform, push, turnPush, turn, center);
        foreach (var body in s_riders) RideAlong(body, push, turnPush, turn, center);
    }

    /// <summary>
    /// The solver lets nothing fall asleep on a moving table, so high towers would sway until they fall. Once all toys are as calm
    /// as sleeping ones would have been, they stand as still on the table.
    /// </summary>
    static void Rest(Platform platform, Vector3 push, Vector3 turnPush, Vector3 turn, Vector3 center)
    {
        var speed = platform.LinearVelocity - push * Time.PhysicsStep;
        var roll = turn - turnPush * Time.PhysicsStep;
        bool isCalm = platform.Calm.Toys == s_riders.Count; // a toy that is gone may have carried others
        foreach (var body in s_riders)
        {
            float sway = (body.Velocity - Ride(body)).LengthSquared() + (body.AngularVelocity - roll).LengthSquared();
            isCalm &= sway < RestSpeed * RestSpeed;
        }

        platform.Calm = (s_riders.Count, isCalm ? platform.Calm.Seconds + Time.PhysicsStep : 0);
        if (platform.Calm.Seconds < SecondsToRest) return;
        foreach (var body in s_riders) (body.Velocity, body.AngularVelocity) = (Ride(body), roll);

        Vector3 Ride(Rigidbody body)
        {
            var arm = body.WorldCenterOfMass - center;
            return speed + Vector3.Cross(turn, arm) - Vector3.Cross(turn, Vector3.Cross(turn, arm)) * (Time.PhysicsStep / 2);
        }
    }

    static void Visit(Obstacle obstacle)
    {
        obstacle.Contacts.m_visit = s_lastWalk;
        s_queue.Enqueue(obstacle);
    }

    static void RideAlong(Rigidbody body, Vector3 push, Vector3 turnPush, Vector3 turn, Vector3 center)
    {
        var arm = body.WorldCenterOfMass - center;
        var inward = Vector3.Cross(turn, Vector3.Cross(turn, arm));
        // A step takes the toy along the tangent. Uncorrected, it creeps outwards until a damaged tower falls by itself.
        body.Shift(inward * (Time.PhysicsStep * Time.PhysicsStep / 2));
        var acceleration = push + Vector3.Cross(turnPush, arm) + inward;
        if (acceleration.LengthSquared() > LeastPush) body.AddForce(acceleration, ForceMode.Acceleration);
    }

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
        if (!IsBall(contact)) m_touchingCount++;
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
        if (!IsBall(contact)) EndTouch();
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
    }

    static bool IsBall(in Contact contact) => Impact.OtherOf(contact).Tag == "Ball";

    void EndTouch()
    {
        if (m_touchingCount > 0 && --m_touchingCount == 0) BeginFlight();
    }
}
