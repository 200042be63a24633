/*
 * Gives the base logger the quad layout only if the object has a ParticleSystem.
 */
using Engine.Drawing;

namespace Foundation.Rendering;

/// <inheritdoc/>
public sealed class ParticleVertexAttributesLogger : VertexAttributesLogger
{
    protected override ReadOnlySpan<VertexAttribute> Layout => Get<ParticleSystem>() != null ? Quad.Layout : default;
}
