namespace Engine.Drawing;

/// <summary>The base orientation to which a particle's own rotation is applied.</summary>
public enum ParticleAlignment
{
    /// <summary>The camera's axes.</summary>
    View,

    World,
    Emitter,

    /// <summary>Towards the camera's position, which differs from <see cref="View"/> at the sides of a wide picture.</summary>
    Eye,

    /// <summary>The particle's z axis points along its velocity.</summary>
    Velocity,
}
