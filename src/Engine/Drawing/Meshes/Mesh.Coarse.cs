namespace Engine.Drawing;

/// <summary>The coarse level of detail, for machines on which triangles are expensive.</summary>
public sealed partial class Mesh
{
    Mesh? m_coarse;

    /// <summary>Has to give the same sub-meshes. Only meshes that are made from a description can.</summary>
    internal Func<Mesh>? BuildCoarse { get; set; }

    /// <summary>Built when it is first drawn; the mesh itself if there is no coarser one.</summary>
    internal Mesh Coarse
    {
        get
        {
            if (BuildCoarse == null) return this;
            if (m_coarse != null) return m_coarse;
            m_coarse = BuildCoarse();

            // Patterns are laid out by the boxes, and must not jump when one mesh takes the place of the other.
            m_coarse.Bounds = Bounds;
            m_coarse.m_partBounds = [.. Enumerable.Range(0, m_subMeshes.Count).Select(BoundsOf)];
            m_coarse.m_partBoundsVersion = m_coarse.BoundsVersion;
            return m_coarse;
        }
    }
}
