namespace Engine.Drawing;

/// <summary>The axes from which a particle is turned by its own rotation.</summary>
public enum ParticleAlignment
{
    /// <summary>Those of the camera.</summary>
    View,

    World,
    Emitter,

    /// <summary>Towards the camera's position, which differs from <see cref="View"/> at the sides of a wide picture.</summary>
    Eye,

    /// <summary>Its z axis points along its velocity.</summary>
    Velocity,
}
