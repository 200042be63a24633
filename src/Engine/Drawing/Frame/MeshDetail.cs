using System.Numerics;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>A mesh's level of detail at lean quality, which spends more draw calls to shade fewer pixels.</summary>
/// <param name="IsCoarse">The object is small enough for its coarse mesh.</param>
/// <param name="Depth">
/// Distance to the object's far end, in whole units; sorts floors and backdrops after what is in front.
/// </param>
readonly record struct MeshDetail(bool IsCoarse, byte Depth)
{
    const float CoarsePixels = 80;

    /// <summary>The last value is the pixels that a unit covers at a distance of one unit.</summary>
    public static MeshDetail Of(in Bounds bounds, in Matrix4x4 viewProjection, float pixelsAUnit)
    {
        // The middle one of the three sides counts: a long post has no more to show than a short one.
        var size = bounds.Size;
        float across = MathF.Max(MathF.Min(size.X, size.Y), MathF.Min(MathF.Max(size.X, size.Y), size.Z));
        float distance = Vector4.Transform(bounds.Center, viewProjection).W;
        return new MeshDetail(across * pixelsAUnit < CoarsePixels * distance, (byte)Math.Clamp(distance + size.Z / 2, 0, 255));
    }
}
