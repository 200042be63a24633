using System.Numerics;
using Engine.Drawing;

namespace Foundation.ParticleEffects;

/// <summary>Resources shared by all players of the template, kept while there is one.</summary>
public sealed partial class ParticleEffectTemplate
{
    int m_referenceCount;
    Vector4[]? m_spriteUVs;
    Material[]? m_materialInstances;

    /// <summary>The part of the texture that each sprite is: lower left and upper right corner.</summary>
    public Vector4[] SpriteUVs => m_spriteUVs ?? throw NotRetained("Blittable data", "is", "BlittableData");

    /// <summary>A copy with the sprites' texture as <see cref="TexturePropertyName"/>; none without a material.</summary>
    public Material[] MaterialInstances =>
        m_materialInstances ?? throw NotRetained("Material instances", "are", "MaterialInstances");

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

        if (--m_referenceCount == 0) (m_spriteUVs, m_materialInstances) = (null, null);
    }

    /// <summary>Takes over a change of the sprites or material while the template is shown. All else is seen at once.</summary>
    public void RefreshBlittableData()
    {
        if (m_referenceCount > 0) Bake();
    }

    void Bake()
    {
        m_spriteUVs = Array.ConvertAll(Sprites, static s => s.TextureCoordinates);
        m_materialInstances = [];
        if (Material == null) return;
        var instance = new Material(Material) { Name = Material.Name + " (Instance)" };
        if (Sprites.Length > 0) instance.Values.Set(new ShaderProperty(TexturePropertyName), Sprites[0].Texture);
        m_materialInstances = [instance];
    }

    InvalidOperationException NotRetained(string what, string verb, string property) => new(
        $"{what} for ParticleEffectTemplate {Name} {verb} not initialized. "
        + $"Make sure to call Retain() before accessing {property}.");
}
