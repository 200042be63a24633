namespace Engine.Drawing;

/// <summary>How the numbers of a <see cref="VertexAttribute"/> are stored.</summary>
public enum VertexNumber
{
    Float,

    /// <summary>A float of 16 bits.</summary>
    HalfFloat,

    Byte,
}
