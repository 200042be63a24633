namespace Engine.Drawing;

/// <summary>Which sides of triangles are left out. Front faces run clockwise on the screen.</summary>
public enum CullMode
{
    None,
    Back,
    Front,
}
