using Engine.Drawing;

namespace Foundation.ParticleEffects;

/// <summary>
/// The definition of a 2D effect of many particles, shared by all its players. They see a change after
/// <see cref="RefreshBlittableData"/>, but keep their capacity.
/// </summary>
public sealed class ParticleEffectTemplate : DataAsset
{
    int m_referenceCount;
    ParticleEffectTemplateBlittable? m_blittableData;
    Material?[]? m_materialInstances;
    ShaderProperty? m_textureProperty;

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

    // Resources shared by all players of the template, kept while there is one.

    public ParticleEffectTemplateBlittable BlittableData =>
        m_blittableData ?? throw NotRetained("Blittable data", "is", nameof(BlittableData));

    /// <summary>A copy of each material, with the sprites' texture as <see cref="TexturePropertyName"/>.</summary>
    public Material?[] MaterialInstances =>
        m_materialInstances ?? throw NotRetained("Material instances", "are", nameof(MaterialInstances));

    public ShaderProperty TexturePropertyHash =>
        m_textureProperty ?? throw NotRetained("Runtime data", "is", nameof(TexturePropertyHash));

    /// <summary>That of the first sprite that is there.</summary>
    internal Texture? SpriteTexture { get; private set; }

    /// <summary>To be called by everyone who shows the template, and followed by a <see cref="Release"/>.</summary>
    public void Retain()
    {
        if (m_referenceCount++ == 0) Bake();
    }

    public void Release()
    {
        if (m_referenceCount == 0)
        {
            Log.Error($"ParticleEffectTemplate {Name} Release() called but runtime data is null.", this);
            return;
        }

        if (--m_referenceCount == 0) CleanUp();
    }

    /// <summary>
    /// Takes over an edit while the template is shown. The copies of the materials stay, unless their number, the layout or the
    /// capacity has changed.
    /// </summary>
    public void RefreshBlittableData()
    {
        if (m_blittableData is not { } old) return;
        if (old.UseRichVertexLayout != UseRichVertexLayout || old.MaxParticles != MaxParticles
            || Materials.Length != MaterialInstances.Length)
        {
            CleanUp();
        }

        Bake();
    }

    void Bake()
    {
        m_blittableData = new ParticleEffectTemplateBlittable(this);
        m_textureProperty = new ShaderProperty(TexturePropertyName);
        m_materialInstances ??=
            Array.ConvertAll(Materials, static m => m != null ? new Material(m) { Name = m.Name + " (Instance)" } : null);
        var first = Array.Find(Sprites, static s => s != null);
        SpriteTexture = first != null ? first.Texture : null;
        if (SpriteTexture == null || TexturePropertyName.Length == 0) return;
        foreach (var instance in m_materialInstances)
        {
            if (instance != null) instance.Values.Set(TexturePropertyHash, SpriteTexture);
        }
    }

    void CleanUp()
    {
        foreach (var instance in MaterialInstances)
        {
            if (instance != null) instance.Destroy();
        }

        (m_blittableData, m_materialInstances, m_textureProperty, SpriteTexture) = (null, null, null, null);
    }

    InvalidOperationException NotRetained(string what, string verb, string property) => new(
        $"{what} for ParticleEffectTemplate {Name} {verb} not initialized. "
        + $"Make sure to call Retain() before accessing {property}.");
}
