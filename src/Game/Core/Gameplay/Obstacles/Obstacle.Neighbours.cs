using System.Numerics;
using Engine.Loop;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>What the toy touches: other toys, tables, or nothing while it flies.</summary>
public partial class Obstacle
{
    /// <summary>Squared acceleration below which toys aren't woken.</summary>
    const float LeastPush = 1e-4f;

    static readonly Queue<Obstacle> s_queue = new();
    static int s_lastWalk;
    static int s_obstacleLayer, s_platformLayer;
    static bool s_maintainContactGraph = true;

    readonly HashSet<Obstacle> m_contacts = [];
    readonly List<Platform> m_platforms = new(2);
    int m_touchingCount;
    double m_airborneSince;
    int m_tableContacts;

    /// <summary>Marks the last traversal of the contact graph that visited this toy.</summary>
    int m_visit;

    /// <summary>
    /// Whether touching toys are tracked. If not, blasts push all alike, and stacks don't ride with their tables.
    /// </summary>
    public static bool MaintainContactGraph
    {
        get => s_maintainContactGraph;
        set
        {
            if (s_maintainContactGraph == value) return;
            s_maintainContactGraph = value;
            foreach (var obstacle in s_alive) obstacle.m_contacts.Clear();
        }
    }

    public bool IsTouchingAnything() => m_touchingCount > 0;

    /// <summary>The toy's stage begins: what it touched on the way doesn't count.</summary>
    public void ResetContactState()
    {
        m_touchingCount = 0;
        m_airborneSince = Time.Now;
        m_contacts.Clear();
        m_platforms.Clear();
    }

    /// <summary>Adds a toy and all toys connected to it by contacts.</summary>
    public static void CollectTouchGroup(Obstacle? start, ISet<Obstacle> result)
    {
        if (start == null) return;
        s_queue.Clear();
        result.Add(start);
        s_queue.Enqueue(start);
        while (s_queue.TryDequeue(out var obstacle))
        {
            foreach (var next in obstacle.m_contacts)
            {
                if (next != null && result.Add(next)) s_queue.Enqueue(next);
            }
        }
    }

    /// <summary>
    /// Gives the toys on a platform its change of speed, those on top of others too. Friction alone would lag behind, and
    /// towers would topple.
    /// </summary>
    /// <param name="push">In units a second squared.</param>
    /// <param name="turnPush">In radians a second squared.</param>
    /// <param name="turn">In radians a second.</param>
    public static void StabilizeIsland(Platform platform, Vector3 push, Vector3 turnPush, Vector3 turn, Vector3 center)
    {
        s_lastWalk++;
        s_queue.Clear();
        foreach (var obstacle in s_alive)
        {
            if (obstacle.m_platforms.Contains(platform)) Visit(obstacle);
        }

        while (s_queue.TryDequeue(out var obstacle))
        {
            obstacle.RideAlong(push, turnPush, turn, center);
            foreach (var next in obstacle.m_contacts)
            {
                if (next == null || next.m_visit == s_lastWalk) continue;
                if (next.m_platforms.Count == 0 || next.m_platforms.Contains(platform)) Visit(next);
            }
        }
    }

    static void Visit(Obstacle obstacle)
    {
        obstacle.m_visit = s_lastWalk;
        s_queue.Enqueue(obstacle);
    }

    void RideAlong(Vector3 push, Vector3 turnPush, Vector3 turn, Vector3 center)
    {
        if (m_body == null || m_body.IsKinematic) return;
        var arm = m_body.WorldCenterOfMass - center;
        var acceleration = push + Vector3.Cross(turnPush, arm) + Vector3.Cross(turn, Vector3.Cross(turn, arm));
        if (acceleration.LengthSquared() > LeastPush) m_body.AddForce(acceleration, ForceMode.Acceleration);
    }

    /// <summary>
    /// True if the toy had been in the air for a while. One that is held still touches nothing, but doesn't fly. Balls don't
    /// count: they support nothing, and no contact-end is raised when they are destroyed.
    /// </summary>
    bool BeginTouch(in Contact contact)
    {
        float least = LevelController.Instance != null ? LevelController.Instance.MidairMinAirborneTime : 0;
        bool wasFree = m_touchingCount == 0 && (m_body == null || !m_body.IsKinematic);
        if (!IsBall(contact)) m_touchingCount++;
        return wasFree && Time.Now - m_airborneSince >= least;
    }

    static bool IsBall(in Contact contact) => Impact.OtherOf(contact).Tag == "Ball";

    void EndTouch()
    {
        if (m_touchingCount > 0 && --m_touchingCount == 0) m_airborneSince = Time.Now;
    }

    void Meet(in Contact contact)
    {
        if (contact.Other.Owner.Layer == s_obstacleLayer)
        {
            if (!MaintainContactGraph || contact.OtherBody == null) return;
            var other = contact.OtherBody.Get<Obstacle>();
            if (other != null && other != this) m_contacts.Add(other);
        }
        else if (Platform.FromRigidbody(contact.OtherBody, out var platform)) m_platforms.Add(platform);
    }

    void Part(in Contact contact)
    {
        if (m_tableContacts > 0 && contact.Other.Owner.Layer == s_platformLayer) m_tableContacts--;
        if (contact.OtherBody == null) return;
        var other = contact.OtherBody.Get<Obstacle>();
        if (other != null) m_contacts.Remove(other);
        if (Platform.FromRigidbody(contact.OtherBody, out var platform)) m_platforms.Remove(platform);
    }

    /// <summary>No contact-end is raised when a body is destroyed, so the neighbours are updated here.</summary>
    private protected void LeaveNeighbours()
    {
        foreach (var other in m_contacts)
        {
            if (other == null) continue;
            other.m_contacts.Remove(this);
            other.EndTouch();
        }

        m_contacts.Clear();
    }
}
