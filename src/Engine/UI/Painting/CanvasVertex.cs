using System.Numerics;
using System.Runtime.InteropServices;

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

    /// <summary>The colour of the shadow under lettering.</summary>
    internal uint SecondColor;

    /// <summary>For lettering, in shares of the glyph field's reach: outline, drop to the right, drop down, softness of the shadow.</summary>
    internal uint Amounts;

    internal QuadKind Kind;

    /// <summary>Which of the textures in use.</summary>
    internal byte Slot;

    internal QuadEdges SmoothEdges;

    internal byte Mask;
}
