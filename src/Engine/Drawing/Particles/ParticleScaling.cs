namespace Engine.Drawing;

/// <summary>Which properties of an effect follow its object's scale.</summary>
public enum ParticleScaling
{
    /// <summary>Places, sizes and speeds, with the scale of all objects above.</summary>
    All,

    /// <summary>The same, but only with the scale of the object itself.</summary>
    Own,

    /// <summary>Only where particles are born.</summary>
    Shape,
}
