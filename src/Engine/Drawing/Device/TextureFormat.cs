namespace Engine.Drawing;

public enum TextureFormat
{
    /// <summary>Four bytes a pixel, the colour premultiplied by its opacity.</summary>
    Rgba,

    /// <summary>One byte a pixel, read as red: masks and distance fields.</summary>
    Single,
}
