namespace Engine.Drawing;

/// <summary>How sprite masks affect a renderer.</summary>
public enum MaskInteraction
{
    None,
    VisibleInside,
    VisibleOutside,
}
