namespace Engine.Drawing;

/// <summary>What is painted on the sides of a toy in its third colour. The values must match patterns.glsl.</summary>
public enum ToyFigure
{
    None,
    Star,
    Heart,
    Circle,

    /// <summary>Two arrows: this side up.</summary>
    ArrowsUp,

    /// <summary>The letters TNT.</summary>
    Explosive,

    Smile,
}
