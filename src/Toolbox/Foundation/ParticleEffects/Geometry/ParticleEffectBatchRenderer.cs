using System.Numerics;
using Engine.Drawing;

namespace Foundation.ParticleEffects;

/// <summary>
/// Shows the particles of many effects as one mesh. Its owner collects their vertices each frame, by
/// <see cref="ParticleEffectPlayer.BuildGeometry(Span{VertexData}, in Matrix4x4)"/>, and hands them over.
/// </summary>
public sealed class ParticleEffectBatchRenderer : Component
{
    const int INITIAL_CAPACITY = 2048;

    static readonly Dictionary<BatchParams, ParticleEffectBatchRenderer> s_sharedRenderers = [];
    static readonly Material s_plain =
        new() { Shader = "unlit", Blend = BlendMode.Normal, Cull = CullMode.None, WritesDepth = false };

    BatchParams m_batchParams;
    MeshRenderer m_meshRenderer = null!;
    Mesh? m_mesh;
    int m_currentParticleCapacity;

    /// <summary>The one for all effects of a kind, created when it is first asked for.</summary>
    public static ParticleEffectBatchRenderer GetShared(in BatchParams batchParams)
    {
        if (s_sharedRenderers.TryGetValue(batchParams, out var renderer) && renderer != null) return renderer;
        return s_sharedRenderers[batchParams] = Create("Shared", batchParams);
    }

    public static ParticleEffectBatchRenderer Create(string name, in BatchParams batchParams)
    {
        var renderer = new SceneObject("ParticleEffectBatchRenderer_" + name).Add<ParticleEffectBatchRenderer>();
        renderer.Initialize(batchParams);
        return renderer;
    }

    public void Initialize(in BatchParams batchParams)
    {
        m_batchParams = batchParams;
        (Owner.LocalPosition, Owner.LocalRotation, Owner.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
        m_meshRenderer = Owner.Add<MeshRenderer>();
        m_meshRenderer.Materials = batchParams.Materials.Length > 0 ? batchParams.Materials : [s_plain];
        m_meshRenderer.Overrides.Set(Material.MainTextureValue, batchParams.Texture);
        m_meshRenderer.Shadows = ShadowMode.Off;
        (m_meshRenderer.SortingLayer, m_meshRenderer.SortingOrder) = (batchParams.SortingLayerId, batchParams.SortingOrder);
        PrepareMesh(INITIAL_CAPACITY, batchParams.RichVertexLayout);
    }

    /// <summary>Makes room for that many particles. It never shrinks.</summary>
    public void PrepareMesh(int particleCapacity, bool useRichVertexLayout)
    {
        if (m_mesh == null) m_meshRenderer.Mesh = m_mesh = new Mesh("ParticleEffectBatchMesh_" + Owner.Name);
        if (m_currentParticleCapacity >= particleCapacity) return;
        ParticleEffectUtility.InitializeMesh(m_mesh, particleCapacity, useRichVertexLayout);
        m_currentParticleCapacity = particleCapacity;
    }

    /// <summary>Shows a part of these corners, four for each particle, until the next call.</summary>
    /// <typeparam name="T"><see cref="VertexData"/> or <see cref="VertexDataRich"/>, as the effects have in common.</typeparam>
    public void ApplyMeshData<T>(ReadOnlySpan<T> vertexData, int start, int count) where T : unmanaged
    {
        PrepareMesh(count / 4, m_batchParams.RichVertexLayout);
        ParticleEffectUtility.UpdateMeshVertices(m_mesh!, vertexData, start, count);
    }

    public override void OnDestroy()
    {
        if (m_mesh == null) return;
        m_mesh.Destroy();
        if (s_sharedRenderers.TryGetValue(m_batchParams, out var shared) && ReferenceEquals(shared, this))
            s_sharedRenderers.Remove(m_batchParams);
    }
}
