using System.Numerics;
using Engine.Maths;

namespace Foundation.ParticleEffects;

/// <summary>One particle of a 2D effect, in world space.</summary>
public struct Particle
{
    public Vector2 Position;
    public Vector2 Velocity;

    /// <summary>In degrees.</summary>
    public float Rotation;

    /// <summary>Degrees a second.</summary>
    public float AngularVelocity;

    public float StartScale;
    public float Scale;
    public Color StartColor;
    public Color Color;

    /// <summary>Seconds.</summary>
    public float StartLifetime;

    public float RemainingLifetime;
    public int SpriteIndex;

    /// <summary>From 0 to 1: decides where the particle lies between the bounds of each value.</summary>
    public float Rand;

    /// <summary>From 0 at birth to 1 at death.</summary>
    public readonly float Age => 1 - RemainingLifetime / StartLifetime;
}
