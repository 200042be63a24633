using System.Numerics;
using System.Runtime.InteropServices;

namespace Engine.Drawing;

/// <summary>
/// What a particle tells the shader beyond its picture, if that asks for it: see quad-place.glsl. Bodies have them as instance
/// values of these names. An effect's <see cref="ParticleEffect.Streams"/> fill them with other things.
/// </summary>
/// <param name="Custom1">Custom data defined by the effect.</param>
/// <param name="Motion">The velocity, and the life from 0 to 1.</param>
[StructLayout(LayoutKind.Sequential)]
public readonly record struct QuadExtras(Vector4 Custom1, Vector4 Custom2, Vector4 Motion)
{
    /// <summary>How many numbers it holds.</summary>
    public const int Width = 12;

    internal static readonly VertexAttribute[] Layout = [new(5, 4, 0), new(6, 4, 16), new(7, 4, 32)];

    internal static readonly ShaderProperty Custom1Name = new("_Custom1"), Custom2Name = new("_Custom2");
    internal static readonly ShaderProperty MotionName = new("_Motion");
}
