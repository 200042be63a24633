using Engine.Drawing;
using Engine.Objects;

namespace Foundation.ParticleEffects;

/// <summary>
/// The definition of a 2D effect of many particles, shared by all its players. They see a change after
/// <see cref="RefreshBlittableData"/>, but keep their capacity.
/// </summary>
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

    /// <summary>Shaders get the custom data and the motion of each particle.</summary>
    [Authored] public bool UseRichVertexLayout { get; set; }

    /// <summary>Numbers for a shader of one's own: see quad-place.glsl.</summary>
    [Authored] public ParticleNumbers? CustomData1 { get; set; }

    [Authored] public ParticleNumbers? CustomData2 { get; set; }

    /// <summary>Each particle picks one. They share a texture.</summary>
    [Authored] public Sprite?[] Sprites { get; set; } = [];

    /// <summary>For players without one of their own. The particles are drawn once with each, in this order.</summary>
    [Authored] public Material?[] Materials { get; set; } = [];

    /// <summary>Where the materials' shaders look for the sprites' texture.</summary>
    [Authored] public string TexturePropertyName { get; set; } = "_MainTex";

    /// <summary>Counts edits, for tools that show the template.</summary>
    public int Version { get; private set; }

    public void IncrementVersion() => Version++;
}
