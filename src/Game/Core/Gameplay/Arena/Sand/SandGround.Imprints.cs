using System.Numerics;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Which imprint a body leaves, by its shape and by how it lies.</summary>
public sealed partial class SandGround
{
    /// <summary>The shares of their tiles that the imprints' pictures cover.</summary>
    const float TileFootprint = 0.62f, RidgeLength = 0.66f, TroughWidth = 0.3f, TroughLength = 0.61f, PitRadius = 0.38f;

    /// <summary>The shares of a body's width that press into the sand.</summary>
    const float RidgeWidthShare = 0.6f, TroughWidthShare = 0.6f, PitWidthShare = 0.7f;

    /// <summary>Where along its skid mark a body comes to rest.</summary>
    const float SkidRestV = -0.35f;

    /// <summary>The size of an imprint for each unit of its body.</summary>
    [Authored] float m_traceScale = 1.6f;

    [Authored] Vector2 m_traceRadiusRange = new(0.4f, 2.4f);

    /// <summary>Seconds until an imprint begins to fade; 0 for never.</summary>
    [Authored] float m_traceLifetime = 6;

    [Authored] float m_traceFadeOut = 5;

    /// <summary>
    /// A body lies on a face if an axis is more upright than the first, on an edge if one is less than the second.
    /// </summary>
    [Authored] float m_faceCosine = 0.94f, m_edgeCosine = 0.35f;

    /// <summary>A body that slides further than this share of its size leaves a skid mark.</summary>
    [Authored] float m_skidMinShare = 0.6f;

    /// <summary>Depth of the crater that the reference mass presses with the reference radius.</summary>
    [Authored] float m_terrainTraceDepth = 0.24f;

    [Authored] float m_terrainReferenceMass = 1, m_terrainReferenceRadius = 0.5f;
    [Authored] Vector2 m_terrainPressureRange = new(0.4f, 2.5f);

    /// <summary>No crater is deeper than this share of its smaller radius.</summary>
    [Authored] float m_terrainTraceMaxDepthShare = 0.6f;

    /// <summary>In the order of the decals' tiles: three in the upper row, three in the lower one.</summary>
    public enum Imprint { Bowl, Slab, Ridge, Pit, Trough, Skid }

    enum Shape { Round, Box, Cylinder }

    /// <summary>The imprint of a toy that slides so far after landing.</summary>
    public Mark MarkOf(Obstacle obstacle, in Bounds bounds, Vector3 slide)
    {
        var (rest, place) = (bounds.Center + slide, obstacle.Owner);
        float radius = MathF.Max(bounds.Extents.X, bounds.Extents.Z), way = slide.Length();
        if (radius > 0.001f && way > radius * m_skidMinShare)
        {
            var back = -slide / way;
            var radii = new Vector2(radius * m_traceScale, MathF.Max(radius * m_traceScale, radius + way));
            return new Mark(Imprint.Skid, rest - back * SkidRestV * radii.Y, Vector3.Cross(Vector3.UnitY, back), back, radii);
        }

        var local = BodyShapes.Measure(obstacle.RendererRoot!, place.WorldToLocal);
        var half = local.IsEmpty ? new Vector3(0.25f) : local.Extents * Vector3.Abs(place.LossyScale);
        var (imprint, along, size) = Family(obstacle.Type) switch
        {
            Shape.Cylinder => CylinderImprint(place, half),
            Shape.Box => BoxImprint(place, half),
            _ => (Imprint.Bowl, Vector3.UnitX, new Vector2(bounds.Extents.X, bounds.Extents.Z)),
        };
        var right = ArenaSpace.Flatten(along, Vector3.UnitX);
        var forward = Vector3.Cross(right, Vector3.UnitY);
        float away = forward.Z < 0 ? -1 : 1;
        return new Mark(imprint, rest, away * right, away * forward, size * m_traceScale);
    }

    static Shape Family(ObstacleType type) => type switch
    {
        ObstacleType.Can or ObstacleType.Column => Shape.Cylinder,
        ObstacleType.Box or ObstacleType.Ice or ObstacleType.Tnt or ObstacleType.Wood or ObstacleType.ColorBox => Shape.Box,
        _ => Shape.Round,
    };

    (Imprint, Vector3 Along, Vector2 Size) CylinderImprint(SceneObject place, Vector3 half)
    {
        float radius = MathF.Max(half.X, half.Z);
        if (MathF.Abs(place.Up.Y) > m_faceCosine) return (Imprint.Bowl, Vector3.UnitX, new Vector2(radius));
        return (Imprint.Trough, place.Up,
            TileFootprint * new Vector2(half.Y / TroughLength, radius / TroughWidth * TroughWidthShare));
    }

    (Imprint, Vector3 Along, Vector2 Size) BoxImprint(SceneObject place, Vector3 half)
    {
        ReadOnlySpan<Vector3> axes = [place.Right, place.Up, place.Forward];
        var upright = Vector3.Abs(new Vector3(axes[0].Y, axes[1].Y, axes[2].Y));
        var (most, middle, least) = (0, 1, 2);
        if (upright[middle] > upright[most]) (most, middle) = (middle, most);
        if (upright[least] > upright[middle]) (middle, least) = (least, middle);
        if (upright[middle] > upright[most]) (most, middle) = (middle, most);

        if (upright[most] > m_faceCosine) return (Imprint.Slab, axes[middle], new Vector2(half[middle], half[least]));
        if (upright[least] < m_edgeCosine)
        {
            float width = (half[most] + half[middle]) / 2 * RidgeWidthShare;
            return (Imprint.Ridge, axes[least], new Vector2(half[least] * TileFootprint / RidgeLength, width));
        }

        float smallest = MathF.Min(half.X, MathF.Min(half.Y, half.Z));
        return (Imprint.Pit, Vector3.UnitX, new Vector2(smallest * TileFootprint / PitRadius * PitWidthShare));
    }

    void StampLanding(Obstacle obstacle, in Bounds bounds, Vector3 slide, float mass) =>
        AddTrace(MarkOf(obstacle, bounds, slide), keepBehindZ: bounds.Min.Z + slide.Z, mass);

    void AddBowl(Vector3 center, float radius)
    {
        if (radius <= 0) return;
        AddTrace(new Mark(Imprint.Bowl, center, Vector3.UnitX, Vector3.UnitZ, new Vector2(radius)),
            float.NegativeInfinity, mass: 0);
    }

    /// <param name="mark">What to leave.</param>
    /// <param name="keepBehindZ">The body's near side, which a decal hardly passes.</param>
    /// <param name="mass">The mass that presses the crater; 0 for the usual depth.</param>
    void AddTrace(Mark mark, float keepBehindZ, float mass)
    {
        var radii = new Vector2(ClampToRange(mark.Radii.X, m_traceRadiusRange), ClampToRange(mark.Radii.Y, m_traceRadiusRange));
        if (ActiveTerrain == null)
        {
            AddDecal(mark with { Radii = radii }, keepBehindZ);
            return;
        }

        float depth = MathF.Min(
            m_terrainTraceDepth * Pressure(mass, radii), m_terrainTraceMaxDepthShare * MathF.Min(radii.X, radii.Y));
        ActiveTerrain.AddCrater(mark.Center, mark.Right, mark.Forward, radii, depth, fadeIn: 0, m_traceLifetime, m_traceFadeOut);
    }

    float Pressure(float mass, Vector2 radii)
    {
        if (mass <= 0) return 1;
        float reference = m_terrainReferenceMass / (MathF.PI * m_terrainReferenceRadius * m_terrainReferenceRadius);
        float pressure = mass / MathF.Max(MathF.PI * radii.X * radii.Y, 0.001f) / reference;
        return ClampToRange(pressure, m_terrainPressureRange with { X = MathF.Max(m_terrainPressureRange.X, 0.01f) });
    }

    /// <summary>An imprint in its place, with its radii along the two level axes.</summary>
    public readonly record struct Mark(Imprint Imprint, Vector3 Center, Vector3 Right, Vector3 Forward, Vector2 Radii);
}
