using System.Numerics;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>What a drawable needs to know of the camera that draws it.</summary>
/// <param name="ViewProjection">From the world to the screen.</param>
/// <param name="Quads">Collects sprites and particles, to draw many in one call.</param>
public readonly record struct DrawContext(GraphicsDevice Device, Camera Camera, Matrix4x4 ViewProjection, QuadBatch Quads)
{
    internal Frustum Frustum { get; } = new(ViewProjection);

    internal bool Sees(in Bounds box) => Frustum.MaySee(box);
}
