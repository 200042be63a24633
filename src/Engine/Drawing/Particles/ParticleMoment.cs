namespace Engine.Drawing;

/// <summary>When a particle triggers a sub-effect.</summary>
public enum ParticleMoment
{
    Birth,

    /// <summary>At the other system's rate, as long as the particle lives.</summary>
    Life,

    Death,

    /// <summary>When it hits a collider.</summary>
    Collision,
}
