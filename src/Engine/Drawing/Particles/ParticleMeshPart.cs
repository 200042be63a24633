namespace Engine.Drawing;

/// <summary>Which part of a mesh emits the particles.</summary>
public enum ParticleMeshPart
{
    Surface,
    Edges,
    Corners,
}
