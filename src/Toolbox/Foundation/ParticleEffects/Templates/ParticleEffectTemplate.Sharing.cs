using Engine.Drawing;

namespace Foundation.ParticleEffects;

/// <summary>Resources shared by all players of the template, kept while there is one.</summary>
public sealed partial class ParticleEffectTemplate
{
    int m_referenceCount;
    ParticleEffectTemplateBlittable? m_blittableData;
    Material?[]? m_materialInstances;
    ShaderProperty? m_textureProperty;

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
