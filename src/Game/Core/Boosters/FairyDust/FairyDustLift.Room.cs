/*
 * Plans each toy's way before the lift starts: PlanWays fills in start, radius, drift and clear
 * rise, which the steering later reads. It takes two passes, because the centroid and the lift
 * height depend on all entries and must be known before a single path can be tested. A toy is
 * treated as a sphere around its centre of mass, tested at sample points along its path against
 * colliders gathered beforehand by one query.
 */
using System.Numerics;
using Core.Gameplay;
using Engine.Drawing;
using Engine.Input;
using Engine.Maths;
using Engine.Physics;

namespace Core.Boosters;

/// <summary>How high the toys may rise and still be seen, and from where on each has room to drift and tumble.</summary>
public sealed partial class FairyDustLift
{
    const float ClearScanStep = 0.05f, MinRadius = 0.25f;

    /// <summary>With less free rise than this, a drift would be a jerk.</summary>
    const float MinDriftSpan = 0.5f;

    readonly Collider[] m_overlap = new Collider[256];
    /// <summary>
    /// Filled in the first pass, before a query reads it, so that toys rising together don't block
    /// each other. Colliders without a body look up null, which isn't in the set, and so count as
    /// obstacles.
    /// </summary>
    readonly HashSet<Rigidbody?> m_lifted = [];

    /// <summary>Colliders near the path of the toy being planned that aren't lifted themselves.</summary>
    readonly List<(Collider Collider, Bounds Bounds)> m_nearby = [];

    void PlanWays(Camera? camera)
    {
        foreach (var entry in m_entries)
        {
            m_lifted.Add(entry.Body);
            entry.StartCom = entry.Body.WorldCenterOfMass;
            entry.Radius = MathF.Max(RotationRadius(entry.Obstacle, entry.StartCom), MinRadius);
            // The shares add up to the mean, which relies on Centroid starting at zero.
            Centroid += entry.StartCom / m_entries.Count;
        }

        m_liftHeight = ResolveLiftHeight(camera);
        m_liftScale = Share(m_liftHeight, m_settings.LiftHeight);
        foreach (var entry in m_entries)
        {
            // Drift is horizontal only. A toy within 0.01 of the centroid has no usable direction
            // and rises straight up.
            var outwards = (entry.StartCom - Centroid) with { Y = 0 };
            entry.DriftDir = outwards.Length() > 0.01f ? Vector3.Normalize(outwards) : Vector3.Zero;
            entry.DriftAmount = m_settings.DriftAmount * m_liftScale;
            // Without this check ClearRise stays 0, so drift and tumbling may start at once.
            if (!m_settings.RequireClearance) continue;
            FindNearby(entry);
            entry.ClearRise = FindClearRise(entry);
            // With a lift height of 2 and a clear rise of 1.7, the 0.3 left is too short to drift
            // in. An infinite clear rise also ends here, before DriftBlocked would compute its
            // number of steps from it.
            if (m_liftHeight - entry.ClearRise < MinDriftSpan || DriftBlocked(entry)) entry.DriftAmount = 0;
        }
    }

    /// <summary>The distance to the farthest corner.</summary>
    static float RotationRadius(Obstacle obstacle, Vector3 center)
    {
        float radius = 0;
        foreach (var collider in obstacle.Owner.GetAllBelow<Collider>())
        {
            if (!collider.Enabled || collider.IsTrigger) continue;
            for (int i = 0; i < 8; i++)
            {
                // A box is measured by its own turned corners, others by the corners of their
                // bounds, which can only make the radius larger.
                var corner = collider is BoxCollider box
                    ? box.Owner.ToWorld(Bounds.Around(box.Center, box.Size).Corner(i))
                    : collider.Bounds.Corner(i);
                radius = MathF.Max(radius, Vector3.Distance(center, corner));
            }
        }

        return radius;
    }

    /// <summary>
    /// The toy with the least room above it decides for all. With heights from 0.5 to 3, room for
    /// 1.8 gives 1.8, but room for 0.2 still gives 0.5: the minimum wins over staying in view.
    /// </summary>
    float ResolveLiftHeight(Camera? camera)
    {
        float low = MathF.Max(m_settings.MinLiftHeight, 0), room = MathF.Max(low, m_settings.LiftHeight);
        if (camera == null || Screen.Height < 1) return room;
        float line = (Screen.SafeArea.Y + Screen.SafeArea.Height) / Screen.Height - MathF.Max(m_settings.TopScreenMargin, 0);
        foreach (var entry in m_entries)
        {
            var top = entry.StartCom + Vector3.UnitY * entry.Radius;
            var seen = camera.WorldToViewport(top);
            // Moves the toy's top to the line at the same depth and takes the difference in
            // height. A point behind the camera has no meaningful place on the screen and is
            // skipped.
            if (seen.Z > 0) room = MathF.Min(room, camera.ViewportToWorld(seen with { Y = line }).Y - top.Y);
        }

        return MathF.Max(room, low);
    }

    /// <summary>The lower end of the free stretch that reaches the top.</summary>
    float FindClearRise(Entry entry)
    {
        float clear = float.PositiveInfinity;
        // Scans downwards and stops at the first blocked height: from 1, with an obstacle at 0.6,
        // the result is about 0.65. If the top itself is blocked it stays infinite. Height 0 is
        // tested too, and ends the loop when free.
        for (float height = m_liftHeight; clear > 0; height = MathF.Max(height - ClearScanStep, 0))
        {
            if (IsBlocked(entry, Vector3.UnitY * height)) break;
            clear = height;
        }

        return clear;
    }

    /// <summary>
    /// Follows the slanted path that Steer will take, with drift growing evenly over the free rise.
    /// Sampling begins at step 1, since FindClearRise has already found the starting point free.
    /// </summary>
    bool DriftBlocked(Entry entry)
    {
        int steps = (int)MathF.Ceiling((m_liftHeight - entry.ClearRise) / ClearScanStep);
        for (int step = 1; step <= steps; step++)
        {
            float t = (float)step / steps;
            var offset = Vector3.UnitY * float.Lerp(entry.ClearRise, m_liftHeight, t) + entry.DriftDir * entry.DriftAmount * t;
            if (IsBlocked(entry, offset)) return true;
        }

        return false;
    }

    /// <summary>One overlap query for the toy's whole path: one per step and toy would take several frames.</summary>
    void FindNearby(Entry entry)
    {
        var top = entry.StartCom + Vector3.UnitY * m_liftHeight;
        // The capsule goes straight up, so the drift is added to its radius to cover the slanted
        // path as well.
        float reach = ClearRadius(entry) + MathF.Abs(entry.DriftAmount);
        int count = Physics.OverlapCapsule(entry.StartCom, top, reach, m_overlap, ~Layers.Mask("Ball", "BrokenPieces"));
        m_nearby.Clear();
        foreach (var collider in m_overlap.AsSpan(0, count))
        {
            if (!m_lifted.Contains(collider.Body)) m_nearby.Add((collider, collider.Bounds));
        }
    }

    /// <summary>Something that isn't lifted would touch the toy at that offset from its start.</summary>
    bool IsBlocked(Entry entry, Vector3 offset)
    {
        var (center, radius) = (entry.StartCom + offset, ClearRadius(entry));
        foreach (var (collider, bounds) in m_nearby)
        {
            // The bounds enclose the collider, so if they are out of reach the costlier exact test
            // can be left out.
            if (Vector3.Distance(center, bounds.ClosestPoint(center)) > radius) continue;
            if (Vector3.Distance(center, collider.ClosestPoint(center)) <= radius) return true;
        }

        return false;
    }

    float ClearRadius(Entry entry) => entry.Radius + MathF.Max(m_settings.ClearanceMargin, 0);
}
