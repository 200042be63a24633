namespace Engine.Drawing;

/// <summary>What becomes of a particle at the end of its life.</summary>
public enum ParticleEnd
{
    Vanish,

    /// <summary>Stays until the buffer is full and a new particle needs its slot.</summary>
    Wait,

    /// <summary>Repeats a part of its life until a new particle needs its slot.</summary>
    Repeat,
}
