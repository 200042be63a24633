using System.Numerics;
using Core.Gameplay;
using Engine.Dynamics;

namespace Core.Boosters;

/// <summary>Chooses the toys that the wand lifts: from the top down, and none that carries a toy which stays.</summary>
public static class FairyDustTargeting
{
    /// <summary>Faces this close are at the same height; the probes below also keep this clear of edges.</summary>
    const float Touch = 0.05f;

    /// <summary>The flat box that looks for support: its distance below the toy, and half its height.</summary>
    const float ProbeGap = 0.02f, ProbeHalfHeight = 0.065f;

    const float SideReach = 0.15f;
    const int MaxContacts = 16;

    /// <summary>Row by row from the top; within a row from the front, then from the left.</summary>
    public static List<Obstacle> SelectTop(Level level, int count, IReadOnlyCollection<ObstacleType> excluded, bool skipAirborne)
    {
        var all = ToyBox.AllOf(level);
        var tied = FindTied();
        var candidates = all.Where(toy =>
            toy.Obstacle.Body is var body && body != null && !body.IsKinematic && !tied.Contains(body)
            && !excluded.Contains(toy.Obstacle.Type));

        var chosen = new List<Obstacle>();
        foreach (var toy in TopRows.Of(candidates, static toy => toy.Bounds.Max.Y, Touch).SelectMany(FrontFirst))
        {
            if (chosen.Count >= count) break;
            if (!HasUnchosenItemOnTop(toy, all, chosen) && !(skipAirborne && IsAirborne(toy, all))) chosen.Add(toy.Obstacle);
        }

        return chosen;
    }

    /// <summary>The bodies that hang on a rope or another joint.</summary>
    public static HashSet<Rigidbody> FindTied() =>
        [.. Scenes.FindComponents<Joint>().Select(static joint => joint.ConnectedBody).OfType<Rigidbody>()];

    /// <summary>Places are rounded, so that the jitter of resting toys doesn't decide the order.</summary>
    static IEnumerable<ToyBox> FrontFirst(List<ToyBox> row) => row
        .OrderBy(static toy => MathF.Round(toy.Bounds.Min.Z / Touch))
        .ThenByDescending(static toy => MathF.Round(toy.Bounds.Center.Y / Touch))
        .ThenBy(static toy => toy.Bounds.Center.X);

    static bool HasUnchosenItemOnTop(ToyBox toy, List<ToyBox> all, List<Obstacle> chosen)
    {
        // Toys stand face to face: a box that only grazes this one belongs to the next stack.
        var below = toy.Bounds.Grow(-Touch);
        return all.Exists(other =>
            other.Obstacle != toy.Obstacle && MathF.Abs(other.Bounds.Min.Y - toy.Bounds.Max.Y) <= Touch
            && other.Bounds.Min.X < below.Max.X && other.Bounds.Max.X > below.Min.X
            && other.Bounds.Min.Z < below.Max.Z && other.Bounds.Max.Z > below.Min.Z
            && !chosen.Contains(other.Obstacle));
    }

    static bool IsAirborne(ToyBox toy, List<ToyBox> all) => !HasSupportBelow(toy) && !IsWedged(toy, all);

    static bool HasSupportBelow(ToyBox toy)
    {
        var center = toy.Bounds.Center with { Y = toy.Bounds.Min.Y - ProbeGap - ProbeHalfHeight };
        return OthersIn(toy, center, (toy.Bounds.Extents - new Vector3(Touch)) with { Y = ProbeHalfHeight }).Any();
    }

    /// <summary>Held from the side, by something fixed or by a toy that is supported itself.</summary>
    static bool IsWedged(ToyBox toy, List<ToyBox> all) =>
        OthersIn(toy, toy.Bounds.Center, toy.Bounds.Extents + new Vector3(SideReach, -Touch, SideReach)).Any(body =>
            body == null || body.IsKinematic || all.Exists(other => other.Obstacle.Body == body && HasSupportBelow(other)));

    /// <summary>The bodies in a box except the toy's own; null stands for a collider without a body.</summary>
    static IEnumerable<Rigidbody?> OthersIn(ToyBox toy, Vector3 center, Vector3 halfExtents)
    {
        var found = new Collider[MaxContacts];
        int mask = Layers.Mask("Obstacle", "Ground", "LevelPlatform", "BallPlatform");
        int count = Physics.OverlapBox(center, Vector3.Max(halfExtents, new Vector3(0.01f)), Quaternion.Identity, found, mask);
        return found.Take(count).Select(static collider => collider.Body).Where(body => body != toy.Obstacle.Body);
    }
}
