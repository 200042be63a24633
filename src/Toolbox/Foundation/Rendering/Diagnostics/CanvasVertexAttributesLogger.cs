/*
 * Gives the base logger the canvas vertex layout if the object has a Graphic, otherwise an empty
 * one.
 */
using Engine.Drawing;
using Engine.UI;
using Engine.UI.Painting;

namespace Foundation.Rendering;

/// <inheritdoc/>
public sealed class CanvasVertexAttributesLogger : VertexAttributesLogger
{
    protected override ReadOnlySpan<VertexAttribute> Layout => Get<Graphic>() != null ? CanvasVertex.Layout : default;
}
