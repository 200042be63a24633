using Silk.NET.OpenGL;

namespace Engine.Drawing;

/// <summary>A shader input: its offset in the vertex and its format.</summary>
public readonly record struct VertexAttribute(
    int Location, int Components, int Offset,
    VertexAttribPointerType Type = VertexAttribPointerType.Float, bool Normalized = false);
