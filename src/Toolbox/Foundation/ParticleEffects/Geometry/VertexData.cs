using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Drawing;

namespace Foundation.ParticleEffects;

/// <summary>A vertex of a particle in a mesh.</summary>
/// <param name="Color">Premultiplied by its opacity.</param>
[StructLayout(LayoutKind.Sequential)]
public readonly record struct VertexData(Vector3 Position, Vector4 Color, Vector2 UV)
{
    public static readonly VertexAttribute[] DefaultLayout = [new(0, 3, 0), new(3, 4, 12), new(4, 2, 28)];
}
