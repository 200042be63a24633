namespace Engine.UI;

public enum CanvasMode
{
    /// <summary>Lies over everything else; one world unit is one pixel of the window.</summary>
    Overlay,

    /// <summary>Hangs in front of a camera and is drawn among the world's sprites and effects.</summary>
    Camera,
}
