namespace Engine.Drawing;

/// <summary>The part of a mesh that is drawn with one material.</summary>
public readonly record struct SubMesh(int FirstIndex, int IndexCount);
