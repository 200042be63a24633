using Engine.Drawing;
using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>One link of a rope or chain: a rod along its own y axis, from 1 at the upper end to -1.</summary>
public sealed class RopeSegment : Component
{
    public Rigidbody Body { get; internal set; } = null!;

    public Collider Collider { get; internal set; } = null!;

    public MeshRenderer Renderer { get; internal set; } = null!;

    /// <summary>Ties the upper end to what the link hangs from. Removed at a free end.</summary>
    public Joint Joint { get; internal set; } = null!;
}
