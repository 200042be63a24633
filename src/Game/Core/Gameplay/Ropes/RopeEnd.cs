using System.Numerics;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>What one end of a <see cref="Rope"/> hangs from.</summary>
sealed class RopeEnd
{
    /// <summary>Tied to nothing, unless there is a <see cref="DynamicBody"/>.</summary>
    public bool IsFree;

    /// <summary>A body that moves. It takes precedence over the rope's own anchor.</summary>
    public Rigidbody? DynamicBody;

    /// <summary>Offset from that body's position, in world axes at the time the rope is built.</summary>
    public Vector3 Offset;

    /// <summary>The same in the body's own space: the point stays on the body however it turns.</summary>
    public Vector3 LocalOffset;

    /// <summary>What the rope is tied to: the moving body or the anchor. Null at a free end.</summary>
    public Rigidbody? Body;

    public ConfigurableJoint? Joint;

    public bool HasLostBody => !ReferenceEquals(DynamicBody, null) && DynamicBody == null;

    /// <summary>The body is gone, and the rope hangs free.</summary>
    public void Sever()
    {
        if (Joint != null) Joint.Destroy();
        (DynamicBody, Body, Joint) = (null, null, null);
    }
}
