using System.Numerics;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>A particle's spawn position and direction.</summary>
/// <param name="Direction">Of length 1.</param>
/// <param name="Uv">The place within the shape's texture, from 0 to 1.</param>
public readonly record struct ParticleStart(Vector3 Position, Vector3 Direction, Vector2 Uv)
{
    /// <summary>That of the mesh, picture or texture at this place.</summary>
    public Color Color { get; init; } = Color.White;

    /// <summary>The shape's texture allows no birth here.</summary>
    public bool IsClipped { get; init; }
}
