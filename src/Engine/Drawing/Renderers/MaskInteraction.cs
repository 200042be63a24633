namespace Engine.Drawing;

/// <summary>How a <see cref="SpriteMask"/> is to affect a renderer.</summary>
public enum MaskInteraction
{
    None,
    VisibleInside,
    VisibleOutside,
}
