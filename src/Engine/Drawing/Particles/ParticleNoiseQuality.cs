namespace Engine.Drawing;

/// <summary>On how many coordinates of a place the wind along each axis depends. More cost more, and repeat less.</summary>
public enum ParticleNoiseQuality
{
    Low = 1,
    Medium = 2,
    High = 3,
}
