namespace Engine.Drawing;

/// <summary>Where the emitter's velocity is taken from, for particles that inherit it or whose lifetime depends on it.</summary>
public enum EmitterVelocityMode
{
    /// <summary>From the object's movement since the last frame.</summary>
    Measured,

    /// <summary>From the nearest rigid body at or above the object; measured if there is none.</summary>
    Rigidbody,

    /// <summary><see cref="ParticleEffect.EmitterVelocity"/>.</summary>
    Custom,
}
