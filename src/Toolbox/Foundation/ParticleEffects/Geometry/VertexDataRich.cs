using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Drawing;

namespace Foundation.ParticleEffects;

/// <summary>A vertex with extra per-particle data for shaders, which is the same for all four vertices.</summary>
/// <param name="Color">Premultiplied by its opacity.</param>
/// <param name="Custom1">The template's numbers at the particle's age.</param>
/// <param name="CenterXY_RotationSize">In the world; the rotation in radians.</param>
/// <param name="VelocityXY_LifetimeXY">The velocity, the normalised age and the remaining seconds.</param>
[StructLayout(LayoutKind.Sequential)]
public readonly record struct VertexDataRich(
    Vector3 Position, Vector4 Color, Vector2 UV, Vector4 Custom1, Vector4 Custom2,
    Vector4 CenterXY_RotationSize, Vector4 VelocityXY_LifetimeXY)
{
    /// <summary>The last two take the places of what only lit meshes have: tangents and roundings.</summary>
    public static readonly VertexAttribute[] RichLayout =
        [.. VertexData.DefaultLayout, new(5, 4, 36), new(6, 4, 52), new(2, 4, 68), new(7, 4, 84)];
}
