using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Engine.Objects;
using Engine.UI.Events;
using Engine.UI.Painting;

namespace Engine.UI;

/// <summary>
/// Shows the graphics below its object only within a shape, and lets touches outside fall through. Clips nest. Nested canvases
/// with their own sorting order aren't clipped.
/// </summary>
public abstract class Clip : Component, ITouchFilter
{
    public Rect Rect
    {
        get
        {
            var rect = Rect.Of(Owner);
            return rect != null ? rect : Owner.Add<Rect>();
        }
    }

    /// <summary>What the shape fills, in the object's own space.</summary>
    internal abstract Area Area { get; }

    internal Sheet? Sheet { get; set; }

    public override void OnEnable() => Canvases.Reorder();

    public override void OnDisable() => Canvases.Reorder();

    public abstract bool TakesTouch(Vector2 screenPoint);

    internal override void OnMoved() => Repaint();

    /// <summary>Says more about the shape: corners, edge, and the picture it is taken from, whose texture is returned.</summary>
    internal abstract Texture? Describe(ref MaskEntry mask);

    protected void Repaint()
    {
        if (Sheet != null) Sheet.NeedsPaint = true;
    }
}
