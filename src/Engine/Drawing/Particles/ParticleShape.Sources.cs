/*
 * Places particles on a mesh or sprite. PickUnturned asks MeshOf or PictureOf what to emit from,
 * where a fitting source renderer goes before the shape's own asset, and hands it to OnMesh or
 * InPicture. Points read from sprites are cached in m_places, which Prepare can fill ahead of the
 * first birth. Pick then scales, turns and shifts the result.
 */
using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>Emission from meshes and sprites.</summary>
public sealed partial class ParticleShape
{
    /// <summary>By sprite, since systems that share the effect may have different sources.</summary>
    readonly Dictionary<Sprite, SpriteEmissionPoints> m_places = [];

    /// <summary>Reads the picture now, not at the first birth.</summary>
    internal void Prepare(Renderer? source)
    {
        if (Kind == ParticleShapeKind.Picture && PictureOf(source) is var picture && picture != null) PlacesOf(picture);
        Texture?.Prepare();
    }

    /// <summary>The shape lies in the space of this renderer, not in that of the emitter.</summary>
    internal bool TakesFrom([NotNullWhen(true)] Renderer? source) =>
        source != null && (Kind, source) is (ParticleShapeKind.Mesh, MeshRenderer) or (ParticleShapeKind.Picture, SpriteRenderer);

    /// <summary>
    /// A MeshRenderer without a mesh gives null here, not the shape's own Mesh; particles then
    /// start at the origin, pointing up.
    /// </summary>
    Mesh? MeshOf(Renderer? source) => source is MeshRenderer body && body != null ? body.Mesh : Mesh;

    Sprite? PictureOf(Renderer? source) => source is SpriteRenderer shown && shown != null ? shown.Sprite : Picture;

    SpriteEmissionPoints PlacesOf(Sprite picture)
    {
        // Points kept for another threshold no longer fit, so their entry is replaced.
        if (m_places.TryGetValue(picture, out var places) && places.Threshold == PictureThreshold) return places;
        return m_places[picture] = new SpriteEmissionPoints(picture, PictureThreshold);
    }

    ParticleStart InPicture(Rng random, Sprite picture, SpriteRenderer? shown)
    {
        var start = PlacesOf(picture).Pick(random, Size);
        if (shown == null) return start;
        // Works the place out again from the Uv, so that the renderer's size and pivot count
        // instead of Size: Uv (0.75, 0.5) with pivot (0.5, 0) and size (2, 4) gives (0.5, 2).
        var place = new Vector3((start.Uv - picture.Pivot) * shown.Size, 0);
        if (shown.Skin != null && shown.DrawMode == SpriteDrawMode.Simple) place = shown.Skin.Deform(place);
        return start with { Position = place * new Vector3(shown.Flip, 1), Color = start.Color * shown.Color };
    }

    ParticleStart OnMesh(Rng random, Mesh mesh, in ParticleBirth birth)
    {
        var part = SubMesh >= 0 ? mesh.GetSubMesh(Math.Min(SubMesh, mesh.SubMeshCount - 1)) : new SubMesh(0, mesh.Indices.Length);
        // Without a whole triangle, the number picked below would be -1 and the slice would start
        // before the part.
        if (part.IndexCount < 3) return new ParticleStart(Vector3.Zero, Vector3.UnitY, default);
        var (triangle, corner, u, v) = PickInTriangle(random, part.IndexCount / 3, birth);
        var indices = mesh.Indices.Slice(part.FirstIndex + triangle * 3, 3);
        // Begins at the chosen corner but keeps the winding, and so the side to which the normal
        // points: corner 2 gives 2, 0, 1.
        int ia = indices[corner], ib = indices[(corner + 1) % 3], ic = indices[(corner + 2) % 3];

        var positions = mesh.Positions.Items;
        var (a, b, c) = (positions[ia], positions[ib], positions[ic]);
        var normal = Normalize(Vector3.Cross(b - a, c - a));
        var colors = mesh.Colors.Items;
        var uvs = (Texture is { UvChannel: > 0 } ? mesh.Uv2 : mesh.Uv).Items;
        var uv = uvs.Length == positions.Length ? uvs[ia] * (1 - u - v) + uvs[ib] * u + uvs[ic] * v : default;
        return new ParticleStart(a + (b - a) * u + (c - a) * v + normal * MeshOffset, normal, uv)
        {
            Color = colors.Length > ia ? Color.FromRgba32(colors[ia]) : Color.White,
        };
    }

    /// <returns>A corner of a triangle, and how far the place lies from it towards the next two.</returns>
    (int Triangle, int Corner, float U, float V) PickInTriangle(Rng random, int triangles, in ParticleBirth birth)
    {
        float along = (Along(MeshSweep, random, birth) + ParticleSweep.RoundingTolerance) * triangles;
        int triangle = Math.Min((int)along, triangles - 1);
        if (MeshPart != ParticleMeshPart.Surface && MeshSweep is { Mode: not ParticleSweepMode.Random })
        {
            // Splits the triangle's share in three: 4 triangles at 0.6 give 2.4, so triangle 2 and
            // round 1.2, which is corner 1 and 0.2 along its edge.
            float round = (along - triangle) * 3;
            int passed = Math.Min((int)round, 2);
            return (triangle, passed, MeshPart == ParticleMeshPart.Edges ? round - passed : 0, 0);
        }

        float u = random.Value;
        if (MeshPart != ParticleMeshPart.Surface) return (triangle, random.Below(3), MeshPart == ParticleMeshPart.Edges ? u : 0, 0);
        float v = random.Value;
        // Folds the far half of the square back into the triangle, which keeps the places even:
        // 0.7 and 0.6 become 0.3 and 0.4.
        return u + v > 1 ? (triangle, 0, 1 - u, 1 - v) : (triangle, 0, u, v);
    }
}
