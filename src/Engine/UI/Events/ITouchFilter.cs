using System.Numerics;

namespace Engine.UI.Events;

/// <summary>
/// Filters which touches the graphics on and below its object take. Masks and holes in an overlay are made of it.
/// </summary>
public interface ITouchFilter
{
    /// <summary>True: a touch at this place of the window may be taken. False: it falls through to what lies behind.</summary>
    bool TakesTouch(Vector2 screenPoint);
}
