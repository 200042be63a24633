namespace Engine.Drawing;

/// <summary>How a texture is laid along a trail.</summary>
public enum TrailTextureMode
{
    /// <summary>Once, with an equal share for each piece of the trail.</summary>
    Distribute,

    /// <summary>Once, evenly over the length.</summary>
    Stretch,

    /// <summary>Once for each unit of length, counted from the particle.</summary>
    Tile,

    /// <summary>Once for each piece.</summary>
    Repeat,

    /// <summary>Once for each unit of length, and it stays where it was laid.</summary>
    Static,
}
