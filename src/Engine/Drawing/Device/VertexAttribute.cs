namespace Engine.Drawing;

/// <summary>A shader input: its offset in the vertex and its format.</summary>
/// <param name="Normalized">Whole numbers are read as 0 to 1.</param>
public readonly record struct VertexAttribute(
    int Location, int Components, int Offset, VertexNumber Type = VertexNumber.Float, bool Normalized = false);
