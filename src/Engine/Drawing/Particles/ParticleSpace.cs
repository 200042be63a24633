namespace Engine.Drawing;

/// <summary>The space in which particles are simulated.</summary>
public enum ParticleSpace
{
    /// <summary>The object that they come from.</summary>
    Local,

    /// <summary>Nothing: once born they go their own way.</summary>
    World,

    /// <summary>Another object: <see cref="ParticleSystem.Anchor"/>.</summary>
    Anchor,
}
