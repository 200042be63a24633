namespace Engine.Drawing;

/// <summary>The axes along which a velocity, push or limit is given.</summary>
public enum ParticleAxes
{
    /// <summary>The axes of what the particles move along with: see <see cref="ParticleSpace"/>.</summary>
    Space,

    Emitter,
    World,
}
