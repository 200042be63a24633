namespace Engine.Drawing;

/// <summary>The gravity that <see cref="ParticleEffect.Gravity"/> is a multiple of.</summary>
public enum ParticleGravity
{
    /// <summary>That of the physics.</summary>
    World,

    /// <summary>The part of gravity within the xy plane, for flat scenes.</summary>
    Flat,
}
