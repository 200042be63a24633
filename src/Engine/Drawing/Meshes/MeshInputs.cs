namespace Engine.Drawing;

/// <summary>The attribute locations of mesh shaders. The values must match mesh.glsl.</summary>
public static class MeshInputs
{
    public static readonly VertexAttribute Position = new(0, 3, 0);
    public static readonly VertexAttribute Normal = new(1, 3, 0);

    /// <summary>In place of <see cref="Normal"/>, for streams that are written often: four floats of 16 bits.</summary>
    public static readonly VertexAttribute HalfNormal = new(1, 4, 0, VertexNumber.HalfFloat);

    public static readonly VertexAttribute Tangent = new(2, 4, 0);
    public static readonly VertexAttribute Color = new(3, 4, 0, VertexNumber.Byte, Normalized: true);

    /// <summary>Four sets of texture coordinates, from 4 on.</summary>
    public static readonly VertexAttribute Uv = new(4, 2, 0);

    public static readonly VertexAttribute Uv2 = new(5, 2, 0);

    /// <summary>How a vertex moves when its edge is rounded, for a radius of 1; the last number is 1 for such meshes.</summary>
    internal static readonly VertexAttribute Inset = new(7, 4, 0);

    /// <summary>Where the place and the material's values of an instance begin.</summary>
    internal const int FirstPlace = 8, FirstProperty = 11, PropertyCount = 5;
}
