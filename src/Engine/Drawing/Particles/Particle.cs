using System.Numerics;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>One particle, in the space of its effect.</summary>
struct Particle
{
    public Vector3 Position;

    /// <summary>What it was born with, changed by all that pushes it.</summary>
    public Vector3 Velocity;

    /// <summary>The total velocity of the last step, for stretched particles.</summary>
    public Vector3 Way;

    /// <summary>Beyond the lifetime only its trail is left.</summary>
    public float Age;

    public float Lifetime;

    /// <summary>Width, height and depth.</summary>
    public Vector3 Size;

    /// <summary>Clockwise, in degrees; as a rule only z counts.</summary>
    public Vector3 Rotation;

    public Color Color;

    /// <summary>Decides where the particle lies between the bounds of each value.</summary>
    public uint Seed;

    /// <summary>Counts the births, so that neighbours on a ribbon find each other.</summary>
    public int Number;

    /// <summary>The emitter's velocity at the birth, if a curve says how much of it is inherited.</summary>
    public Vector3 Inherited;

    public readonly bool IsGone => Age >= Lifetime;

    public readonly float Life => MathF.Min(Age / Lifetime, 1);

    /// <summary>A number from 0 to 1 that stays the same for this particle and this use.</summary>
    public readonly float Vary(uint use)
    {
        uint h = (Seed + use * 0x9E3779B9) * 0x85EBCA6B;
        h = (h ^ h >> 13) * 0xC2B2AE35;
        return (h >> 8) / (float)0xFFFFFF;
    }

    /// <summary>True for the given share of all particles.</summary>
    public readonly bool IsAmong(float share, uint use) => share > 0 && Vary(use) <= share;
}
