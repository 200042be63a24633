namespace Engine.Drawing;

/// <summary>Where particles leave a mesh.</summary>
public enum ParticleMeshPart
{
    Surface,
    Edges,
    Corners,
}
