/*
 * Gives the base logger the ribbon layout only if the object has a TrailRenderer.
 */
using Engine.Drawing;

namespace Foundation.Rendering;

/// <inheritdoc/>
public sealed class TrailRendererVertexAttributesLogger : VertexAttributesLogger
{
    protected override ReadOnlySpan<VertexAttribute> Layout => Get<TrailRenderer>() != null ? RibbonBatch.Layout : default;
}
