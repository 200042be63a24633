using System.Numerics;
using System.Runtime.InteropServices;

namespace Engine.Drawing;

/// <summary>A textured quad in world space.</summary>
/// <param name="Center">In the world.</param>
/// <param name="Color">Premultiplied by its opacity, red in the lowest byte; without opacity it adds light.</param>
/// <param name="Right">From the centre to the middle of the right side.</param>
/// <param name="Up">From the centre to the middle of the upper side.</param>
/// <param name="Uv">The texture's part: lower left and upper right corner.</param>
[StructLayout(LayoutKind.Sequential)]
public readonly record struct Quad(Vector3 Center, uint Color, Vector3 Right, Vector3 Up, Vector4 Uv)
{
    /// <summary>How shaders read it: see quad-place.glsl.</summary>
    public static ReadOnlySpan<VertexAttribute> Layout => s_layout;

    static readonly VertexAttribute[] s_layout =
    [
        new(0, 3, 0),
        new(1, 4, 12, VertexNumber.Byte, Normalized: true),
        new(2, 3, 16),
        new(3, 3, 28),
        new(4, 4, 40),
    ];
}
