namespace Engine.Drawing;

/// <summary>What becomes of a particle at the end of its life.</summary>
public enum ParticleEnd
{
    Vanish,

    /// <summary>Stands still until all places are taken and a new one needs its own.</summary>
    Wait,

    /// <summary>Lives a part of its life over and over, until a new one needs its place.</summary>
    Repeat,
}
