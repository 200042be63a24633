using System.Numerics;

namespace AdvancedRope;

/// <summary>Where a ray meets a rope.</summary>
/// <param name="Point">On the ray.</param>
/// <param name="NodeIndex">Index of the nearest point of the rope.</param>
/// <param name="Distance">Along the ray.</param>
/// <param name="SegmentRatio">Between the two points of the rope that were hit, from 0 to 1.</param>
public readonly record struct RopeHitInfo(
    bool DidHit, VerletRopeGenerator? Rope, Vector3 Point, int NodeIndex, Vector3 NodePoint, float Distance, float SegmentRatio);
