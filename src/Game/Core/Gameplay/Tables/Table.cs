using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>A platform with a top of any size.</summary>
public partial class Table : Platform
{
    /// <summary>Draws the table's top.</summary>
    public Renderer? SurfaceRenderer => null;
}
