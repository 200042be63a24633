namespace Engine.Drawing;

/// <summary>The number of dimensions of the noise. More cost more, and repeat less.</summary>
public enum ParticleNoiseQuality
{
    Low = 1,
    Medium = 2,
    High = 3,
}
