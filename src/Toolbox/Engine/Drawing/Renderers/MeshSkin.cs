using System.Numerics;

namespace Engine.Drawing;

/// <summary>
/// Deforms the mesh of the renderer beside it with bones. While it runs, the renderer shows a copy of its mesh.
/// </summary>
public sealed class MeshSkin : Skin
{
    MeshRenderer? m_renderer;
    Mesh? m_rest, m_bent;
    int? m_bentVersion;

    public override void OnEnable() => m_renderer = Get<MeshRenderer>();

    public override void OnDisable() => DropCopy();

    public override void OnLateUpdate()
    {
        if (m_renderer == null || m_renderer.Mesh == null || !TryReadPoses())
        {
            DropCopy();
            return;
        }

        if (m_renderer.Mesh != m_bent)
        {
            DropCopy();
            m_rest = m_renderer.Mesh;
            m_renderer.Mesh = m_bent = m_rest.Copy();
        }

        if (m_bentVersion == PoseVersion) return;
        m_bentVersion = PoseVersion;
        Bend(m_rest!, m_bent!);
    }

    void Bend(Mesh rest, Mesh bent)
    {
        var positions = bent.Positions.Edit(0, rest.Positions.Count);
        var normals = bent.Normals.Edit(0, rest.Normals.Count);
        for (int i = 0; i < positions.Length; i++)
        {
            var pose = PoseAt(rest.Positions.Items[i]);
            positions[i] = Vector3.Transform(rest.Positions.Items[i], pose);

            // Shaders normalize it.
            if (i < normals.Length) normals[i] = Vector3.TransformNormal(rest.Normals.Items[i], pose);
        }

        bent.RecalculateBounds();
    }

    void DropCopy()
    {
        if (m_bent == null) return;
        if (m_renderer != null && m_renderer.Mesh == m_bent) m_renderer.Mesh = m_rest;
        m_bent.Destroy();
        (m_rest, m_bent, m_bentVersion) = (null, null, null);
    }
}
