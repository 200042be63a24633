using System.Numerics;
using Engine.Content;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>The definition of a particle effect, shared by all systems that play it.</summary>
public sealed class ParticleEffect : DataAsset
{
    const uint VaryFlip = 14;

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
        map.CopyMembers(this, copy);
        map.Return();
        return copy;
    }

    /// <summary>The particle turns the other way.</summary>
    internal bool Flips(in Particle particle) => particle.IsAmong(FlippedRotation, VaryFlip);

    /// <summary>Degrees a second.</summary>
    internal Vector3 SpinOf(in Particle particle)
    {
        var spin = Look.SpinAt(particle, particle.Life);
        if (Look.BySpeed is { HasSpin: true } bySpeed) spin += bySpeed.SpinAt(particle, bySpeed.At(particle));
        return Flips(particle) ? -spin : spin;
    }
}

/// <summary>Emits many particles at once.</summary>
public sealed class ParticleBurst
{
    /// <summary>Seconds from the start of each round.</summary>
    [Authored] public float Time { get; set; }

    [Authored] public MinMaxCurve Count { get; set; } = 10;

    /// <summary>How often it happens in a round; 0 for as often as time allows.</summary>
    [Authored] public int Cycles { get; set; } = 1;

    /// <summary>Seconds between two cycles.</summary>
    [Authored] public float Interval { get; set; } = 0.1f;

    /// <summary>From 0 to 1, for each cycle anew.</summary>
    [Authored] public float Probability { get; set; } = 1;
}

/// <summary>What a system does while no camera sees it.</summary>
public enum ParticleCulling
{
    AlwaysSimulate,

    /// <summary>Stands still if it loops; a single shot goes on.</summary>
    Automatic,

    Pause,

    /// <summary>Stands still, and makes up for the time once it is seen again.</summary>
    PauseAndCatchUp,
}

/// <summary>When particles are born.</summary>
public sealed class ParticleEmission
{
    [Authored] public bool Enabled { get; set; } = true;

    /// <summary>Particles a second.</summary>
    [Authored] public MinMaxCurve Rate { get; set; } = 0;

    /// <summary>Particles per unit of distance that the emitter moves.</summary>
    [Authored] public MinMaxCurve RateOverDistance { get; set; } = 0;

    /// <summary>Multiplies <see cref="Rate"/>.</summary>
    [Authored] public float RateFactor { get; set; } = 1;

    /// <summary>Multiplies <see cref="RateOverDistance"/>.</summary>
    [Authored] public float DistanceFactor { get; set; } = 1;

    [Authored] public List<ParticleBurst> Bursts { get; set; } = [];
}

/// <summary>What becomes of a particle at the end of its life.</summary>
public enum ParticleEnd
{
    Vanish,

    /// <summary>Stays until the buffer is full and a new particle needs its slot.</summary>
    Wait,

    /// <summary>Repeats a part of its life until a new particle needs its slot.</summary>
    Repeat,
}

/// <summary>The gravity that <see cref="ParticleEffect.Gravity"/> is a multiple of.</summary>
public enum ParticleGravity
{
    /// <summary>The gravity of the physics.</summary>
    World,

    /// <summary>The part of gravity within the xy plane, for flat scenes.</summary>
    Flat,
}

/// <summary>Lets particles emit light. A frame uses the eight brightest lights of all effects.</summary>
public sealed class ParticleLights
{
    const uint VaryStrength = 47;

    /// <summary>How far the light reaches, in units.</summary>
    [Authored] public MinMaxCurve Range { get; set; } = 4;

    [Authored] public MinMaxCurve Intensity { get; set; } = 1;

    /// <summary>Adds the particle's light, which has its colour and fades as it does.</summary>
    internal void Shine(in Particle particle, in ParticleView view, ref PointLights lamps)
    {
        if (particle.IsGone) return;
        var (_, color) = view.SizeAndColor(particle);
        float random = particle.Vary(VaryStrength), range = Range.Evaluate(particle.Life, random);
        float intensity = Intensity.Evaluate(particle.Life, random) * color.A;
        lamps.Add(Vector3.Transform(particle.Position, view.ToWorld), range, color, intensity);
    }
}

/// <summary>Which properties of an effect follow its object's scale.</summary>
public enum ParticleScaling
{
    /// <summary>Places, sizes and speeds, with the scale of all objects above.</summary>
    All,

    /// <summary>The same, but only with the scale of the object itself.</summary>
    Own,

    /// <summary>Only where particles are born.</summary>
    Shape,
}

/// <summary>The space in which particles are simulated.</summary>
public enum ParticleSpace
{
    /// <summary>The object that they come from.</summary>
    Local,

    /// <summary>Nothing: once born they go their own way.</summary>
    World,

    /// <summary>Another object: <see cref="ParticleSystem.Anchor"/>.</summary>
    Anchor,
}

/// <summary>What becomes of the object when the last particle of a finished effect is gone.</summary>
public enum ParticleStopAction
{
    None,
    Disable,
    Destroy,
}
