using System.Numerics;

namespace Core.Gameplay;

/// <summary>How a rocket tears a toy apart.</summary>
public readonly record struct PierceHit()
{
    readonly float m_rippleEase = 1, m_debrisScale = 1;
    readonly int m_debrisMultiplier = 1;

    /// <summary>In the world. The slice there comes loose first.</summary>
    public Vector3 Point { get; init; }

    /// <summary>Shown at each slice as it comes loose.</summary>
    public SceneObject? ImpactVfx { get; init; }

    public Quaternion ImpactFacing { get; init; } = Quaternion.Identity;

    /// <summary>Seconds from one slice to the next, as long as all take no more than <see cref="MaxRippleDuration"/>.</summary>
    public float StepDelay { get; init; }

    public float MaxRippleDuration { get; init; }

    /// <summary>Easing exponent of the ripple: 1 is linear, higher values start slowly.</summary>
    public float RippleEase { get => m_rippleEase; init => m_rippleEase = MathF.Max(value, 0.01f); }

    /// <summary>Given to each piece.</summary>
    public Vector3 DebrisImpulse { get; init; }

    /// <summary>Seconds until the pieces fade; below 0 they go as the pieces of any broken toy do.</summary>
    public float DebrisFadeDelay { get; init; } = -1;

    public float DebrisFadeDuration { get; init; } = -1;

    public float DebrisScale { get => m_debrisScale; init => m_debrisScale = value > 0 ? value : 1; }

    /// <summary>How many there are of each piece.</summary>
    public int DebrisMultiplier { get => m_debrisMultiplier; init => m_debrisMultiplier = Math.Max(value, 1); }

    /// <summary>How far copies lie from their piece.</summary>
    public float DebrisSpread { get; init; }

    /// <summary>How far pieces stray from the direction of the push, in degrees; 180 sends them everywhere.</summary>
    public float DebrisSpreadAngle { get; init; }

    /// <summary>How much the pieces are turned at random, from 0 to 1.</summary>
    public float DebrisRotation { get; init; }
}
