using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Drawing;

namespace Engine.UI.Painting;

/// <summary>A corner of a <see cref="QuadList"/>'s quad.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct CanvasVertex
{
    /// <summary>In the graphic's own space.</summary>
    public Vector3 Position;

    /// <summary>Where in the texture, from (0, 0) at its lower left to (1, 1).</summary>
    public Vector2 Texture;

    /// <summary>As <see cref="Maths.Color.ToRgba32"/> gives it.</summary>
    public uint Color;

    /// <summary>
    /// For lettering, in shares of the glyph field's reach: the outline, and how far it is repeated below. For pictures: how much they
    /// add light.
    /// </summary>
    internal uint Amounts;

    internal QuadKind Kind;

    /// <summary>The index of its texture among those bound.</summary>
    internal byte Slot;

    internal QuadEdges SmoothEdges;

    internal byte Mask;

    static readonly VertexAttribute[] s_layout =
    [
        new(0, 3, Offset(nameof(Position))),
        new(1, 2, Offset(nameof(Texture))),
        new(2, 4, Offset(nameof(Color)), VertexNumber.Byte, Normalized: true),
        new(3, 4, Offset(nameof(Amounts)), VertexNumber.Byte, Normalized: true),
        new(4, 4, Offset(nameof(Kind)), VertexNumber.Byte),
    ];

    /// <summary>How shaders read it: see canvas.glsl.</summary>
    public static ReadOnlySpan<VertexAttribute> Layout => s_layout;

    static int Offset(string field) => (int)Marshal.OffsetOf<CanvasVertex>(field);
}
