using Silk.NET.OpenGL;

namespace Engine.Drawing;

/// <summary>A shader's input: where it lies in a vertex and what it is made of.</summary>
public readonly record struct VertexAttribute(
    int Location, int Components, int Offset,
    VertexAttribPointerType Type = VertexAttribPointerType.Float, bool Normalized = false);
