using System.Numerics;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Imprints as flat pictures in one mesh, for sand without a terrain.</summary>
/// <param name="most">So many are shown at full strength.</param>
sealed class SandDecals(SceneObject owner, Material material, int most)
{
    const int AtlasColumns = 3, AtlasRows = 2;

    /// <summary>Room for decals that are fading because there were too many.</summary>
    const int RetiringHeadroom = 16;

    /// <summary>The share of a decal's depth that stays behind the near side of its body.</summary>
    const float TraceLipShare = 0.9f;

    /// <summary>The oldest first.</summary>
    readonly List<Trace> m_traces = [];

    MeshRenderer? m_renderer;

    public float Opacity { get; init; }

    /// <summary>Seconds, as are the next two.</summary>
    public float FadeIn { get; init; }

    /// <summary>Until a decal begins to fade; 0 for never.</summary>
    public float Lifetime { get; init; }

    public float FadeOut { get; init; }

    public int Count => m_traces.Count;

    /// <param name="height">In the world.</param>
    /// <param name="keepBehindZ">The body's near side, which the decal hardly passes.</param>
    public void Add(SandGround.Mark mark, float height, float keepBehindZ)
    {
        float reach = MathF.Abs(mark.Forward.Z) * mark.Radii.Y + MathF.Abs(mark.Right.Z) * mark.Radii.X;
        var center = new Vector3(mark.Center.X, height, MathF.Max(mark.Center.Z, keepBehindZ + reach * TraceLipShare));
        for (int i = m_traces.Count - 1, live = 0; i >= 0; i--)
        {
            if (Time.Now < m_traces[i].FadeOutAt && ++live >= most)
                m_traces[i] = m_traces[i] with { FadeOutAt = Time.Now };
        }

        if (m_traces.Count >= most + RetiringHeadroom) m_traces.RemoveAt(0);
        double fadeOutAt = Lifetime > 0 ? Time.Now + Lifetime : double.PositiveInfinity;
        m_traces.Add(new Trace(mark with { Center = center }, Time.Now, fadeOutAt));
    }

    public void Clear() => m_traces.Clear();

    public void Update()
    {
        for (int i = m_traces.Count - 1; i >= 0; i--)
        {
            if (Time.Now >= m_traces[i].FadeOutAt + FadeOut) m_traces.RemoveAt(i);
        }

        if (m_renderer != null) m_renderer.Enabled = m_traces.Count > 0;
        if (m_traces.Count == 0) return;
        var mesh = EnsureMesh();
        for (int i = 0; i < m_traces.Count; i++) WriteQuad(mesh, 4 * i, m_traces[i]);
        mesh.Positions.Edit(4 * m_traces.Count, mesh.Positions.Count - 4 * m_traces.Count).Clear();
        mesh.RecalculateBounds();
    }

    void WriteQuad(Mesh mesh, int first, in Trace trace)
    {
        var mark = trace.Mark;
        float alpha = Opacity * ArenaSpace.Eased(Time.Now - trace.Born, FadeIn);
        if (Time.Now >= trace.FadeOutAt) alpha *= 1 - ArenaSpace.Eased(Time.Now - trace.FadeOutAt, FadeOut);
        mesh.Colors.Edit(first, 4).Fill(Color.White.WithAlpha(alpha).ToRgba32());
        mesh.Tangents.Edit(first, 4).Fill(new Vector4(mark.Right, 1));
        mesh.Uv2.Edit(first, 4).Fill(mark.Radii);
        var (row, column) = Math.DivRem((int)mark.Imprint, AtlasColumns);
        for (int corner = 0; corner < 4; corner++)
        {
            var share = new Vector2(corner / 2, corner is 1 or 2 ? 1 : 0);
            var reach = (2 * share - Vector2.One) * mark.Radii;
            mesh.Positions.Edit(first + corner, 1)[0] = mark.Center + mark.Right * reach.X + mark.Forward * reach.Y;
            mesh.Uv.Edit(first + corner, 1)[0] = new Vector2((column + share.X) / AtlasColumns, (1 - row + share.Y) / AtlasRows);
        }
    }

    Mesh EnsureMesh()
    {
        if (m_renderer != null) return m_renderer.Mesh!;
        m_renderer = ArenaSpace.AddSurface(owner, "SandTraces", material);
        m_renderer.SortingOrder = GroundPatches.TraceSortingOrder;
        ArenaSpace.AlignToWorld(m_renderer.Owner);
        var mesh = m_renderer.Mesh!;
        int quads = Math.Max(most, 4) + RetiringHeadroom;
        mesh.Positions.Resize(4 * quads);
        mesh.Colors.Resize(4 * quads);
        mesh.Tangents.Resize(4 * quads);
        mesh.Uv.Resize(4 * quads);
        mesh.Uv2.Resize(4 * quads);
        ReadOnlySpan<int> corners = [0, 1, 2, 0, 2, 3];
        var indices = new int[6 * quads];
        for (int i = 0; i < indices.Length; i++) indices[i] = i / 6 * 4 + corners[i % 6];
        mesh.SetIndices(indices);
        return mesh;
    }

    public void Destroy()
    {
        if (m_renderer == null) return;
        m_renderer.Mesh!.Destroy();
        m_renderer.Owner.Destroy();
    }

    readonly record struct Trace(SandGround.Mark Mark, double Born, double FadeOutAt);
}
