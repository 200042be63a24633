using System.Numerics;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>Births on meshes and in pictures.</summary>
public sealed partial class ParticleShape
{
    PicturePlaces? m_places;

    /// <summary>Reads the picture now, not at the first birth.</summary>
    internal void Prepare()
    {
        if (Kind == ParticleShapeKind.Picture && Picture != null) PlacesOf(Picture);
    }

    PicturePlaces PlacesOf(Sprite picture)
    {
        if (m_places == null || m_places.Picture != picture || m_places.Threshold != PictureThreshold)
            m_places = new PicturePlaces(picture, PictureThreshold);
        return m_places;
    }

    /// <param name="random">Decides on the place within a triangle.</param>
    /// <param name="mesh">Has triangles.</param>
    /// <param name="along">Decides on the triangle, from 0 to 1 for the last.</param>
    ParticleStart OnMesh(Rng random, Mesh mesh, float along)
    {
        int triangles = mesh.Indices.Length / 3, first = Math.Min((int)(along * triangles), triangles - 1) * 3;
        int ia = mesh.Indices[first], ib = mesh.Indices[first + 1], ic = mesh.Indices[first + 2];
        float u = random.Value, v = MeshPart == ParticleMeshPart.Surface ? random.Value : 0;
        if (u + v > 1) (u, v) = (1 - u, 1 - v);
        if (MeshPart != ParticleMeshPart.Surface)
        {
            int turns = random.Below(3);
            if (turns > 0) (ia, ib, ic) = turns == 1 ? (ib, ic, ia) : (ic, ia, ib);
            if (MeshPart == ParticleMeshPart.Corners) u = 0;
        }

        var positions = mesh.Positions.Items;
        var (a, b, c) = (positions[ia], positions[ib], positions[ic]);
        var normal = Normalize(Vector3.Cross(b - a, c - a));
        var colors = mesh.Colors.Items;
        var color = colors.Length > ia ? Color.FromRgba32(colors[ia]) : Color.White;
        return new ParticleStart(a + (b - a) * u + (c - a) * v + normal * MeshOffset, normal, color);
    }
}
