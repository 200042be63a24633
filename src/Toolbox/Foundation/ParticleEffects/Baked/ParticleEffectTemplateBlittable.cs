using System.Numerics;

namespace Foundation.ParticleEffects;

/// <summary>
/// A snapshot of a template with its curves as tables. It never changes, so any thread may read it while the template is edited.
/// Shape and bursts are read from the template itself, on the main thread.
/// </summary>
public sealed class ParticleEffectTemplateBlittable
{
    public readonly float Duration, SimulationSpeed;
    public readonly bool Looping, UseRichVertexLayout, HasVelocityOverLifetime;
    public readonly int MaxParticles;
    public readonly FloatPropertyBlittable StartDelay, StartLifetime, StartSpeed, StartSize, StartRotation, Gravity, RateOverTime;
    public readonly FloatPropertyBlittable SizeOverLifetime, AngularVelocity, LinearX, LinearY, Radial;
    public readonly ColorPropertyBlittable StartColor, ColorOverLifetime;
    public readonly Vector4PropertyBlittable CustomData1, CustomData2;
    public readonly ParticleNoiseSettingsBlittable? Noise;

    static readonly Vector4 s_wholeTexture = new(0, 0, 1, 1);

    readonly Vector4[] m_spriteUVs;

    public ParticleEffectTemplateBlittable(ParticleEffectTemplate template)
    {
        (Duration, Looping, SimulationSpeed) = (template.Duration, template.Looping, template.SimulationSpeed);
        (MaxParticles, UseRichVertexLayout) = (template.MaxParticles, template.UseRichVertexLayout);

        var (start, life, velocity) = (template.StartProperties, template.OverLifetime, template.VelocityOverLifetime);
        (StartDelay, StartLifetime, StartSpeed) = (new(start.StartDelay), new(start.StartLifetime), new(start.StartSpeed));
        (StartSize, StartRotation, StartColor) = (new(start.StartSize), new(start.StartRotation), new(start.StartColor));
        (Gravity, RateOverTime) = (new(start.Gravity), new(template.Emission.RateOverTime));
        (ColorOverLifetime, SizeOverLifetime) = (new(life.ColorOverLifetime), new(life.SizeOverLifetime));
        AngularVelocity = new(life.AngularVelocity);
        HasVelocityOverLifetime = velocity != null;
        (LinearX, LinearY, Radial) = (new(velocity?.LinearX), new(velocity?.LinearY), new(velocity?.Radial));
        (CustomData1, CustomData2) = (new(template.CustomData1), new(template.CustomData2));
        if (template.Noise != null) Noise = new ParticleNoiseSettingsBlittable(template.Noise);
        m_spriteUVs = Array.ConvertAll(template.Sprites, static s => s != null ? s.TextureCoordinates : s_wholeTexture);
    }

    public int SpriteCount => m_spriteUVs.Length;

    /// <summary>The part of the texture that a sprite is: lower left and upper right corner. All of it for a missing one.</summary>
    public Vector4 SpriteUV(int index) => index < m_spriteUVs.Length ? m_spriteUVs[index] : s_wholeTexture;
}
