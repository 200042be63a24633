using System.Numerics;
using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>A copy of a mesh with vertices of its own. It is reused as long as the original stays the same.</summary>
sealed class MeshCopy
{
    Mesh? m_source;

    public Mesh? Mesh { get; private set; }

    /// <param name="source">Supplies everything but the vertex positions.</param>
    public Mesh Write(Mesh source, ReadOnlySpan<Vector3> vertices)
    {
        if (Mesh == null || m_source != source)
        {
            Release();
            Mesh = source.Copy();
            m_source = source;
        }

        Mesh.Positions.Set(vertices);
        Mesh.RecalculateBounds();
        return Mesh;
    }

    public void Release()
    {
        if (Mesh != null) Mesh.Destroy();
        (Mesh, m_source) = (null, null);
    }
}
