using System.Numerics;
using System.Runtime.InteropServices;

namespace Engine.UI.Painting;

/// <summary>A mask's data for the shader.</summary>
[StructLayout(LayoutKind.Sequential)]
struct MaskEntry
{
    public const int MaxCount = 128;

    /// <summary>With <see cref="ToY"/>: from the world to the mask's own space, whose origin is its centre.</summary>
    public Vector4 ToX;

    public Vector4 ToY;

    /// <summary>Half the size, radius of the corners, softness of the edge.</summary>
    public Vector4 Shape;

    /// <summary>
    /// The number of the mask around it, the texture of its shape or -1, 1 if it shows the outside, the opacity that counts.
    /// </summary>
    public Vector4 Links;

    /// <summary>The shape's part of the texture.</summary>
    public Vector4 Coordinates;

    /// <summary>Left, bottom, right and top of the shape that keep their size, in the mask's space.</summary>
    public Vector4 Border;

    /// <summary>The same as shares of the shape's picture.</summary>
    public Vector4 TextureBorder;

    public void SetPlace(in Matrix4x4 worldToLocal, Vector2 center)
    {
        ToX = new Vector4(worldToLocal.M11, worldToLocal.M21, worldToLocal.M31, worldToLocal.M41 - center.X);
        ToY = new Vector4(worldToLocal.M12, worldToLocal.M22, worldToLocal.M32, worldToLocal.M42 - center.Y);
    }
}
