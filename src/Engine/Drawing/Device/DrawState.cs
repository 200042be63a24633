namespace Engine.Drawing;

/// <summary>The render state of a draw call: everything but geometry, shader and textures.</summary>
public readonly record struct DrawState(
    BlendMode Blend = BlendMode.None,
    DepthMode Depth = DepthMode.Off,
    CullMode Cull = CullMode.None,
    bool WritesColor = true)
{
    /// <summary>For interfaces and pictures: later covers earlier.</summary>
    public static readonly DrawState Flat = new(BlendMode.Normal);
}
