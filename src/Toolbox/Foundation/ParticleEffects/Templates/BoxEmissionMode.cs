namespace Foundation.ParticleEffects;

/// <summary>Where in a box particles are born.</summary>
public enum BoxEmissionMode
{
    Volume = 0,

    /// <summary>On a side, setting out at a right angle to it.</summary>
    Surface = 1,

    /// <summary>On a side, setting out away from the middle.</summary>
    Edge = 2,
}
