namespace Foundation.ParticleEffects;

/// <summary>A snapshot of <see cref="ParticleNoiseSettings"/>.</summary>
public readonly record struct ParticleNoiseSettingsBlittable(
    float Frequency, float StrengthMin, float StrengthMax, int OctaveCount, float OctaveMultiplier, float OctaveScale, bool Damping)
{
    public ParticleNoiseSettingsBlittable(ParticleNoiseSettings settings) : this(
        settings.Frequency, settings.Strength.ConstantMin, settings.Strength.ConstantMax,
        settings.OctaveCount, settings.OctaveMultiplier, settings.OctaveScale, settings.Damping)
    { }

    public float EvaluateStrength(float normalizedAge) => float.Lerp(StrengthMin, StrengthMax, normalizedAge);
}
