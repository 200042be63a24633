using System.Numerics;

namespace Engine.UI.Events;

/// <summary>
/// Has a say in which touches the graphics on and below its object take. Masks and holes in an overlay are made of it.
/// </summary>
public interface ITouchFilter
{
    /// <summary>True: the graphic may take a touch at this place of the window. False: it falls through to what lies behind.</summary>
    bool TakesTouch(Vector2 screenPoint);
}
