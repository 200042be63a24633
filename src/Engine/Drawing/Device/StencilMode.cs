namespace Engine.Drawing;

/// <summary>How the stencil buffer is used: it holds how many nested masks cover each pixel.</summary>
public enum StencilMode
{
    Off,

    /// <summary>Draws only where the stencil buffer holds the given level.</summary>
    Equal,

    /// <summary>Draws only where the stencil buffer holds the given level, and raises it there: the shape of a mask.</summary>
    Raise,

    /// <summary>Draws only where the stencil buffer holds the given level, and lowers it there: the end of a mask.</summary>
    Lower,

    /// <summary>Draws only where the stencil buffer doesn't hold the given level.</summary>
    NotEqual,
}
