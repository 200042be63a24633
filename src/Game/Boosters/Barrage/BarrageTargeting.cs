using System.Numerics;
using Core.Gameplay;
using Engine.Drawing;
using Engine.Dynamics;

namespace Core.Boosters;

/// <summary>Chooses where bombs land: on faces that the camera sees, away from the edges and from each other.</summary>
public static class BarrageTargeting
{
    /// <summary>A face whose normal has a larger z doesn't turn to the camera enough.</summary>
    const float MaxNormalZ = -0.35f;

    const float FloorMargin = 0.5f, TopMargin = 0.15f, FaceDepth = 0.05f, SamePoint = 0.0001f;
    const int InsetPasses = 5, SpreadAttempts = 8;

    /// <summary>Tried in this order, in shares of the face's size from its middle.</summary>
    static readonly Vector2[] s_faceSamples = [new(0, 0), new(-0.25f, -0.25f), new(0.25f, -0.25f), new(-0.25f, 0.25f), new(0.25f)];

    public static List<Vector3> Pick(
        Level level, Camera camera, int count, float insetSides, float insetTop, float insetBottom, float minSeparation,
        bool deprioritiseExploders)
    {
        var candidates = CollectVisibleFrontPoints(level, camera);
        count = Math.Min(count, candidates.Count);
        if (count <= 0) return [];
        var kept = ApplyEdgeInset(candidates, count, insetSides, insetTop, insetBottom);
        var harmless = kept.FindAll(static candidate => !candidate.Exploder);
        return SelectSpread(deprioritiseExploders && harmless.Count >= count ? harmless : kept, count, minSeparation);
    }

    /// <summary>Drops candidates near the edges of their common bounds, shrinking the inset until enough are left.</summary>
    public static List<Candidate> ApplyEdgeInset(
        List<Candidate> candidates, int wanted, float insetSides, float insetTop, float insetBottom)
    {
        var min = candidates.Select(static candidate => candidate.Flat).Aggregate(Vector2.Min);
        var max = candidates.Select(static candidate => candidate.Flat).Aggregate(Vector2.Max);
        var most = Vector2.Max((max - min) / 2 - new Vector2(0.01f), Vector2.Zero);
        var low = Vector2.Min(new Vector2(insetSides, insetBottom), most);
        var high = Vector2.Min(new Vector2(insetSides, insetTop), most);
        for (int pass = InsetPasses - 1; pass > 0; pass--)
        {
            float scale = pass / (InsetPasses - 1f);
            var kept = candidates.FindAll(c => c.Flat == Vector2.Clamp(c.Flat, min + low * scale, max - high * scale));
            if (kept.Count >= wanted) return kept;
        }

        return candidates;
    }

    /// <summary>Picks targets a minimum distance apart, reducing that distance by a quarter at a time until enough fit.</summary>
    public static List<Vector3> SelectSpread(List<Candidate> kept, int wanted, float minSeparation)
    {
        float separation = MathF.Max(minSeparation, 0);
        for (int attempt = 0; attempt < SpreadAttempts; attempt++, separation *= 0.75f)
        {
            var points = GreedyFarthest(kept, wanted, separation);
            if (points.Count == wanted || separation <= 0.05f) return points;
        }

        return GreedyFarthest(kept, wanted, 0);
    }

    /// <summary>The one nearest to the middle first, then always the one farthest from all chosen.</summary>
    static List<Vector3> GreedyFarthest(List<Candidate> kept, int wanted, float minSeparation)
    {
        if (wanted < 1 || kept.Count == 0) return [];
        var middle = kept.Aggregate(Vector2.Zero, static (sum, candidate) => sum + candidate.Flat) / kept.Count;
        List<Vector3> points = [kept.MinBy(candidate => Distance2D(candidate.Point, middle)).Point];
        while (points.Count < wanted)
        {
            var farthest = kept.MaxBy(Clearance);
            float clearance = Clearance(farthest);
            if (clearance <= SamePoint || clearance < minSeparation) break;
            points.Add(farthest.Point);
        }

        return points;

        float Clearance(Candidate candidate) => points.Min(point => Distance2D(point, candidate.Flat));
    }

    static float Distance2D(Vector3 point, Vector2 other) => Vector2.Distance(point.AsVector2(), other);

    static List<Candidate> CollectVisibleFrontPoints(Level level, Camera camera)
    {
        var candidates = new List<Candidate>(64);
        int mask = Layers.Mask("Obstacle");
        float floor = FloorMargin + (LevelController.Instance != null ? LevelController.Instance.KillY : 0);
        foreach (var (obstacle, box) in ToyBox.AllOf(level))
        {
            float top = MathF.Max(floor, box.Max.Y - TopMargin);
            foreach (var sample in s_faceSamples)
            {
                var onFace = box.Center.AsVector2() + box.Size.AsVector2() * sample;
                var aim = new Vector3(onFace.X, Math.Clamp(onFace.Y, floor, top), box.Min.Z + FaceDepth);
                if (!TryFrontVisible(obstacle, aim, camera.Owner.Position, mask, out var point)) continue;
                candidates.Add(new Candidate(point, obstacle.Explodes));
                break;
            }
        }

        return candidates;
    }

    static bool TryFrontVisible(Obstacle obstacle, Vector3 aim, Vector3 eye, int mask, out Vector3 point)
    {
        point = default;
        float distance = Vector3.Distance(eye, aim);
        if (distance < 0.01f || !Physics.Raycast(eye, (aim - eye) / distance, out var hit, distance * 1.05f, mask)) return false;
        point = hit.Point;
        return hit.Normal.Z <= MaxNormalZ && hit.Collider.Owner.GetAbove<Obstacle>() == obstacle;
    }

    /// <summary>A visible point on a toy, and whether that toy is explosive.</summary>
    public readonly record struct Candidate(Vector3 Point, bool Exploder)
    {
        public Vector2 Flat => Point.AsVector2();
    }
}
