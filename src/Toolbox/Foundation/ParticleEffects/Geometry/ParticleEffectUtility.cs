using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Foundation.ParticleEffects;

/// <summary>Creates meshes of particle quads. The indices are built once; afterwards only the vertices change.</summary>
public static class ParticleEffectUtility
{
    /// <summary>The particles' bounds aren't computed, so the mesh always counts as visible.</summary>
    const float BoundsSize = 1000;

    /// <summary>Makes room for that many particles, none of which is shown yet.</summary>
    public static void InitializeMesh(Mesh mesh, int maxParticles, bool useRichLayout)
    {
        mesh.UseStreams(useRichLayout
            ? CreateStream<VertexDataRich>(maxParticles, VertexDataRich.RichLayout)
            : CreateStream<VertexData>(maxParticles, VertexData.DefaultLayout));
        int[] indices = new int[6 * maxParticles];
        for (int i = 0; i < maxParticles; i++)
        {
            int first = 4 * i;
            ReadOnlySpan<int> quad = [first, first + 3, first + 2, first + 2, first + 1, first];
            quad.CopyTo(indices.AsSpan(6 * i));
        }

        mesh.SetIndices(indices);
        mesh.SetSubMeshes(new SubMesh(0, 0));
        mesh.Bounds = Bounds.Around(Vector3.Zero, new Vector3(BoundsSize));
    }

    /// <summary>Shows the particles whose corners these are, and no others.</summary>
    /// <typeparam name="T">The layout for which the mesh was made.</typeparam>
    public static void UpdateMeshVertices<T>(Mesh mesh, ReadOnlySpan<T> vertices, int start, int count) where T : unmanaged
    {
        vertices.Slice(start, count).CopyTo(mesh.GetStream<T>().Edit(0, count));
        mesh.SetSubMeshes(new SubMesh(0, count / 2 * 3));
    }

    /// <summary>The corners of a particle: lower left, lower right, upper right and upper left.</summary>
    internal static void WriteCorners(in Quad quad, in Matrix4x4 worldToMesh, Span<VertexData> corners)
    {
        var center = Vector3.Transform(quad.Center, worldToMesh);
        var right = Vector3.TransformNormal(quad.Right, worldToMesh);
        var up = Vector3.TransformNormal(quad.Up, worldToMesh);
        var color = Color.FromRgba32(quad.Color).ToVector4();
        corners[0] = new VertexData(center - right - up, color, new Vector2(quad.Uv.X, quad.Uv.Y));
        corners[1] = new VertexData(center + right - up, color, new Vector2(quad.Uv.Z, quad.Uv.Y));
        corners[2] = new VertexData(center + right + up, color, new Vector2(quad.Uv.Z, quad.Uv.W));
        corners[3] = new VertexData(center - right + up, color, new Vector2(quad.Uv.X, quad.Uv.W));
    }

    static VertexStream<T> CreateStream<T>(int maxParticles, VertexAttribute[] layout) where T : unmanaged
    {
        var stream = new VertexStream<T>(layout);
        stream.Resize(4 * maxParticles);
        return stream;
    }
}
