using Engine.Dynamics;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>What a toy touches: other toys, tables, or nothing while it flies.</summary>
sealed class ToyContacts(Obstacle toy)
{
    static readonly Queue<Obstacle> s_queue = new();
    static int s_lastWalk;

    readonly HashSet<Obstacle> m_toys = [];
    readonly List<Platform> m_platforms = new(2);
    int m_touchingCount;
    double m_airborneSince;

    /// <summary>The balls that touch the toy. One that is destroyed stays until <see cref="TakeBallTouch"/> has told of it.</summary>
    readonly List<Rigidbody?> m_balls = [];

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

    /// <summary>Finds all that stand on a table, by themselves or on others.</summary>
    /// <param name="toys">All that there are.</param>
    public static void CollectRiders(List<Obstacle> toys, Platform platform, List<Obstacle> riders)
    {
        s_lastWalk++;
        s_queue.Clear();
        foreach (var obstacle in toys)
        {
            if (obstacle.Contacts.m_platforms.Contains(platform)) Visit(obstacle);
        }

        while (s_queue.TryDequeue(out var obstacle))
        {
            riders.Add(obstacle);
            foreach (var next in obstacle.Contacts.m_toys)
            {
                if (next == null || next.Contacts.m_visit == s_lastWalk) continue;
                var platforms = next.Contacts.m_platforms;
                if (platforms.Count == 0 || platforms.Contains(platform)) Visit(next);
            }
        }
    }

    static void Visit(Obstacle obstacle)
    {
        obstacle.Contacts.m_visit = s_lastWalk;
        s_queue.Enqueue(obstacle);
    }

    /// <summary>True once more after a ball that touched the toy was destroyed.</summary>
    public bool TakeBallTouch()
    {
        bool isTouched = m_balls.Count > 0;
        m_balls.RemoveAll(static ball => ball == null);
        return isTouched;
    }

    /// <summary>From now on the toy counts as flying, until it touches something.</summary>
    public void BeginFlight() => m_airborneSince = Time.Now;

    /// <summary>
    /// True if the toy had been in the air for a while. One that is held still touches nothing, but doesn't fly. Balls don't
    /// count: no contact-end is raised when they are destroyed.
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
