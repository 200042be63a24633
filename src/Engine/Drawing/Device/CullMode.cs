namespace Engine.Drawing;

/// <summary>Which faces of triangles are culled. Front faces run clockwise on the screen.</summary>
public enum CullMode
{
    None,
    Back,
    Front,
}
