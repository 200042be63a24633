namespace Engine.Drawing;

/// <summary>How a drawn colour is blended with the target. All colours are premultiplied by their opacity.</summary>
public enum BlendMode
{
    /// <summary>Replaces it.</summary>
    None,

    /// <summary>Covers it by its opacity; a colour without opacity adds light.</summary>
    Normal,

    Add,

    /// <summary>Screen blending: brightens without clipping to white.</summary>
    Screen,

    /// <summary>Darkens it like a coloured glass.</summary>
    Multiply,
}
