namespace Engine.Drawing;

/// <summary>What sprite masks do to a picture.</summary>
public enum MaskInteraction
{
    None,
    VisibleInside,
    VisibleOutside,
}
