namespace Engine.Drawing;

public enum SpriteDrawMode
{
    /// <summary>At the sprite's own size.</summary>
    Simple,

    /// <summary>At any size; the border keeps its own.</summary>
    Sliced,

    /// <summary>At any size; what lies within the border is repeated.</summary>
    Tiled,
}
