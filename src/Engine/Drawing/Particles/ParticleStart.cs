using System.Numerics;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>Where a particle is born and which way it sets out.</summary>
/// <param name="Direction">Of length 1.</param>
/// <param name="Color">That of the mesh or picture at this place.</param>
public readonly record struct ParticleStart(Vector3 Position, Vector3 Direction, Color Color)
{
    public ParticleStart(Vector3 position, Vector3 direction) : this(position, direction, Color.White) { }
}
