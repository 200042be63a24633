using System.Numerics;
using Engine.Content;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Everything that makes a kind of particle system, shared by all that show it.</summary>
public sealed class ParticleEffect : DataAsset
{
    /// <summary>Seconds of one round.</summary>
    [Authored] public float Duration { get; set; } = 1;

    /// <summary>Begins anew after each round.</summary>
    [Authored] public bool Loop { get; set; }

    /// <summary>Starts as if a round had gone by.</summary>
    [Authored] public bool Prewarm { get; set; }

    /// <summary>Seconds until the first round.</summary>
    [Authored] public MinMaxCurve Delay { get; set; } = 0;

    /// <summary>Seconds that a particle lives.</summary>
    [Authored] public MinMaxCurve Lifetime { get; set; } = 1;

    [Authored] public MinMaxCurve Speed { get; set; } = 1;

    /// <summary>The width of a particle, in units.</summary>
    [Authored] public MinMaxCurve Size { get; set; } = 0.2f;

    /// <summary>In degrees, clockwise.</summary>
    [Authored] public MinMaxCurve Rotation { get; set; } = 0;

    [Authored] public MinMaxGradient Color { get; set; } = Maths.Color.White;

    /// <summary>1 falls like everything else, -1 rises as fast.</summary>
    [Authored] public MinMaxCurve Gravity { get; set; } = 0;

    [Authored] public ParticleSpace Space { get; set; }

    /// <summary>Sizes, ways and speeds follow the object's scale.</summary>
    [Authored] public bool Scales { get; set; } = true;

    /// <summary>1 is as fast as the game.</summary>
    [Authored] public float TimeFactor { get; set; } = 1;

    /// <summary>Goes on while the game stands still.</summary>
    [Authored] public bool UnscaledTime { get; set; }

    [Authored] public int MaxParticles { get; set; } = 1000;

    [Authored] public ParticleStopAction StopAction { get; set; }

    /// <summary>The same particles each time; 0 for others each time.</summary>
    [Authored] public int Seed { get; set; }

    [Authored] public ParticleEmission Emission { get; set; } = new();

    [Authored] public ParticleShape Shape { get; set; } = new();

    [Authored] public ParticleMotion Motion { get; set; } = new();

    [Authored] public ParticleLook Look { get; set; } = new();

    [Authored] public ParticleTrails? Trails { get; set; }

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
