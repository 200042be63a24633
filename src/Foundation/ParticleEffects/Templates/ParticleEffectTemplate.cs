using Engine.Drawing;
using Engine.Objects;

namespace Foundation.ParticleEffects;

/// <summary>A flat effect of many particles, shared by all its players. Only its capacity is fixed once it plays.</summary>
public sealed partial class ParticleEffectTemplate : DataAsset
{
    /// <summary>Seconds of one round, or of one shot if the effect doesn't loop.</summary>
    [Authored] public float Duration { get; set; } = 1;

    [Authored] public bool Looping { get; set; }

    [Authored] public float SimulationSpeed { get; set; } = 1;

    /// <summary>Of one player, whatever the number of its shots.</summary>
    [Authored] public int MaxParticles { get; set; } = 64;

    [Authored] public StartPropertiesSettings StartProperties { get; set; } = new();

    [Authored] public EmissionSettings Emission { get; set; } = new();

    [Authored] public ShapeSettings Shape { get; set; } = new();

    [Authored] public OverLifetimeSettings OverLifetime { get; set; } = new();

    [Authored] public VelocityOverLifetimeSettings? VelocityOverLifetime { get; set; }

    [Authored] public ParticleNoiseSettings? Noise { get; set; }

    /// <summary>Numbers for a shader of one's own: see quad-place.glsl.</summary>
    [Authored] public ParticleNumbers? CustomData1 { get; set; }

    [Authored] public ParticleNumbers? CustomData2 { get; set; }

    /// <summary>Each particle picks one. They share a texture.</summary>
    [Authored] public Sprite[] Sprites { get; set; } = [];

    /// <summary>For players without one of their own.</summary>
    [Authored] public Material? Material { get; set; }

    /// <summary>Where the material's shader looks for the sprites' texture.</summary>
    [Authored] public string TexturePropertyName { get; set; } = "_MainTex";
}
