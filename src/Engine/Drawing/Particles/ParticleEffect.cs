using System.Numerics;
using Engine.Content;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>The definition of a particle effect, shared by all systems that play it.</summary>
public sealed class ParticleEffect : DataAsset
{
    /// <summary>Seconds of one round.</summary>
    [Authored] public float Duration { get; set; } = 1;

    /// <summary>Begins anew after each round.</summary>
    [Authored] public bool Loop { get; set; }

    /// <summary>Starts as if a round had gone by.</summary>
    [Authored] public bool Prewarm { get; set; }

    /// <summary>Seconds until the first round, unless it is prewarmed.</summary>
    [Authored] public MinMaxCurve Delay { get; set; } = 0;

    /// <summary>Seconds that a particle lives.</summary>
    [Authored] public MinMaxCurve Lifetime { get; set; } = 1;

    /// <summary>Applied to the lifetime, by the emitter's speed at birth: from 0 to 1 for <see cref="EmitterSpeeds"/>.</summary>
    [Authored] public MinMaxCurve? LifetimeBySpeed { get; set; }

    [Authored] public Vector2 EmitterSpeeds { get; set; } = new(0, 1);

    [Authored] public EmitterVelocityMode EmitterVelocityMode { get; set; }

    /// <summary>In the world, if <see cref="EmitterVelocityMode"/> says so.</summary>
    [Authored] public Vector3 EmitterVelocity { get; set; }

    [Authored] public MinMaxCurve Speed { get; set; } = 1;

    /// <summary>The width of a particle, in units.</summary>
    [Authored] public MinMaxCurve Size { get; set; } = 0.2f;

    /// <summary>As high as wide unless given.</summary>
    [Authored] public MinMaxCurve? Height { get; set; }

    /// <summary>Of bodies; as deep as wide unless given.</summary>
    [Authored] public MinMaxCurve? Depth { get; set; }

    /// <summary>In degrees, clockwise.</summary>
    [Authored] public MinMaxCurve Rotation { get; set; } = 0;

    /// <summary>Angles about the other two axes. Without them what tumbles does so about an axis of its own.</summary>
    [Authored] public MinMaxCurve? RotationX { get; set; }

    [Authored] public MinMaxCurve? RotationY { get; set; }

    /// <summary>The share of particles that turn the other way.</summary>
    [Authored] public float FlippedRotation { get; set; }

    [Authored] public MinMaxGradient Color { get; set; } = Maths.Color.White;

    /// <summary>1 falls like everything else, -1 rises as fast.</summary>
    [Authored] public MinMaxCurve Gravity { get; set; } = 0;

    [Authored] public ParticleGravity GravitySource { get; set; }

    [Authored] public ParticleSpace Space { get; set; }

    [Authored] public ParticleScaling Scaling { get; set; }

    /// <summary>1 is as fast as the game.</summary>
    [Authored] public float TimeFactor { get; set; } = 1;

    /// <summary>Goes on while the game stands still.</summary>
    [Authored] public bool UnscaledTime { get; set; }

    [Authored] public ParticleCulling Culling { get; set; }

    [Authored] public int MaxParticles { get; set; } = 1000;

    /// <summary>What becomes of old particles.</summary>
    [Authored] public ParticleEnd End { get; set; }

    /// <summary>The part of its life that a particle repeats, from 0 to 1, if <see cref="End"/> says so.</summary>
    [Authored] public Vector2 RepeatedLife { get; set; } = new(0, 1);

    [Authored] public ParticleStopAction StopAction { get; set; }

    /// <summary>The random seed; 0 for a different one each time.</summary>
    [Authored] public int Seed { get; set; }

    [Authored] public ParticleEmission Emission { get; set; } = new();

    [Authored] public ParticleShape Shape { get; set; } = new();

    [Authored] public ParticleMotion Motion { get; set; } = new();

    [Authored] public ParticleLook Look { get; set; } = new();

    /// <summary>Turbulence.</summary>
    [Authored] public ParticleNoise? Noise { get; set; }

    [Authored] public ParticleCollision? Collision { get; set; }

    [Authored] public ParticleTrails? Trails { get; set; }

    [Authored] public ParticleLights? Lights { get; set; }

    /// <summary>Numbers for a shader of one's own: see quad-place.glsl.</summary>
    [Authored] public ParticleNumbers? Custom1 { get; set; }

    [Authored] public ParticleNumbers? Custom2 { get; set; }

    /// <summary>
    /// What such a shader finds in its inputs custom1, custom2 and motion, one after the other without gaps. Without any it is
    /// Custom1, Custom2, Velocity and Life.
    /// </summary>
    [Authored] public ParticleStream[] Streams { get; set; } = [];

    public override void OnLoaded()
    {
        int count = Streams.Sum(static stream => stream.Width());
        if (count > QuadExtras.Width)
            throw new InvalidDataException($"The streams are {count} numbers; a particle has room for {QuadExtras.Width}.");
    }

    /// <summary>Another effect with the same values, to be changed on its own.</summary>
    public ParticleEffect Copy()
    {
        var copy = new ParticleEffect { Name = Name };
        var map = CloneMap.Rent();
        MemberCopier.Of(typeof(ParticleEffect)).Copy(this, copy, map);
        map.Return();
        return copy;
    }
}
