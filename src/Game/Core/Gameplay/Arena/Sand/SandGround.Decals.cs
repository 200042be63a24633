/*
 * Draws imprints as quads of a single mesh. AddDecal appends a Trace to m_traces and starts the
 * fade of older ones when there are too many. UpdateTraces removes what has faded and lets
 * WriteQuad write the rest again, so a trace's index in the list is also its place in the mesh.
 * EnsureTraceMesh builds that mesh when the first decal is drawn; its size and the limit in
 * AddDecal depend on the same two numbers and must change together.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Imprints as flat pictures in one mesh, for sand without a terrain.</summary>
public sealed partial class SandGround
{
    const int AtlasColumns = 3, AtlasRows = 2;

    /// <summary>Room for decals that are fading because there were too many.</summary>
    const int RetiringHeadroom = 16;

    /// <summary>The share of a decal's depth that stays behind the near side of its body.</summary>
    const float TraceLipShare = 0.9f;

    [Authored] Material? m_traceMaterial;

    /// <summary>The world height of decals, and the lowest height at which dust spawns.</summary>
    [Authored] float m_traceHeight = 0.062f;

    [Authored] float m_traceHeightJitter = 0.012f;
    [Authored] float m_traceOpacity = 0.65f;
    [Authored] float m_traceFadeIn;

    /// <summary>The most decals that are shown at full strength.</summary>
    [Authored] int m_maxTraces = 48;

    /// <summary>The oldest first.</summary>
    readonly List<Trace> m_traces = [];

    MeshRenderer? m_traceRenderer;

    public int DecalCount => m_traces.Count;

    void AddDecal(Mark mark, float keepBehindZ)
    {
        if (m_traceMaterial == null) return;
        // Half the length of the turned imprint along z. With keepBehindZ at 2 and a reach of 0.5,
        // the centre lies at 2.45 or beyond, so the near edge sticks out by 0.05 at most.
        float reach = MathF.Abs(mark.Forward.Z) * mark.Radii.Y + MathF.Abs(mark.Right.Z) * mark.Radii.X;
        var center = new Vector3(
            mark.Center.X,
            m_traceHeight + Rng.Shared.Value * m_traceHeightJitter,
            MathF.Max(mark.Center.Z, keepBehindZ + reach * TraceLipShare));
        // Counts from the newest back. With a limit of 48, the 47 newest live decals stay and any
        // older live one starts to fade, which makes room for the new one.
        for (int i = m_traces.Count - 1, live = 0; i >= 0; i--)
        {
            if (Time.Now < m_traces[i].FadeOutAt && ++live >= m_maxTraces)
                m_traces[i] = m_traces[i] with { FadeOutAt = Time.Now };
        }

        // Keeps the list within the mesh: with the default limit it holds 64 at most, as many as
        // there are quads.
        if (m_traces.Count >= m_maxTraces + RetiringHeadroom) m_traces.RemoveAt(0);
        double fadeOutAt = m_traceLifetime > 0 ? Time.Now + m_traceLifetime : double.PositiveInfinity;
        m_traces.Add(new Trace(mark with { Center = center }, Time.Now, fadeOutAt));
    }

    void UpdateTraces()
    {
        for (int i = m_traces.Count - 1; i >= 0; i--)
        {
            if (Time.Now >= m_traces[i].FadeOutAt + m_traceFadeOut) m_traces.RemoveAt(i);
        }

        if (m_traceRenderer != null) m_traceRenderer.Enabled = m_traces.Count > 0;
        if (m_traces.Count == 0) return;
        var mesh = EnsureTraceMesh();
        for (int i = 0; i < m_traces.Count; i++) WriteQuad(mesh, 4 * i, m_traces[i]);
        // Collapses the unused quads into a point, so that they draw nothing. Without this,
        // removed traces would stay visible.
        mesh.Positions.Edit(4 * m_traces.Count, mesh.Positions.Count - 4 * m_traces.Count).Clear();
        mesh.RecalculateBounds();
    }

    void WriteQuad(Mesh mesh, int first, in Trace trace)
    {
        var mark = trace.Mark;
        float alpha = m_traceOpacity * ArenaSpace.Eased(Time.Now - trace.Born, m_traceFadeIn);
        if (Time.Now >= trace.FadeOutAt) alpha *= 1 - ArenaSpace.Eased(Time.Now - trace.FadeOutAt, m_traceFadeOut);
        mesh.Colors.Edit(first, 4).Fill(Color.White.WithAlpha(alpha).ToRgba32());
        mesh.Tangents.Edit(first, 4).Fill(new Vector4(mark.Right, 1));
        mesh.Uv2.Edit(first, 4).Fill(mark.Radii);
        // Imprint 4 is in row 1, column 1: u runs from 1/3 to 2/3 and v from 0 to 1/2, as row 0 is
        // the upper half of the atlas.
        var (row, column) = Math.DivRem((int)mark.Imprint, AtlasColumns);
        for (int corner = 0; corner < 4; corner++)
        {
            // Goes around the quad: (0, 0), (0, 1), (1, 1), (1, 0). The two triangles in
            // EnsureTraceMesh rely on this order.
            var share = new Vector2(corner / 2, corner is 1 or 2 ? 1 : 0);
            var reach = (2 * share - Vector2.One) * mark.Radii;
            mesh.Positions.Edit(first + corner, 1)[0] = mark.Center + mark.Right * reach.X + mark.Forward * reach.Y;
            mesh.Uv.Edit(first + corner, 1)[0] = new Vector2((column + share.X) / AtlasColumns, (1 - row + share.Y) / AtlasRows);
        }
    }

    Mesh EnsureTraceMesh()
    {
        if (m_traceRenderer != null) return m_traceRenderer.Mesh!;
        m_traceRenderer = ArenaSpace.AddSurface(Owner, "SandTraces", m_traceMaterial);
        m_traceRenderer.SortingOrder = GroundPatches.TraceSortingOrder;
        // WriteQuad writes world positions, so the owner's own placement must not move them.
        ArenaSpace.AlignToWorld(m_traceRenderer.Owner);
        var mesh = m_traceRenderer.Mesh!;
        int quads = Math.Max(m_maxTraces, 4) + RetiringHeadroom;
        mesh.Positions.Resize(4 * quads);
        mesh.Colors.Resize(4 * quads);
        mesh.Tangents.Resize(4 * quads);
        mesh.Uv.Resize(4 * quads);
        mesh.Uv2.Resize(4 * quads);
        ReadOnlySpan<int> corners = [0, 1, 2, 0, 2, 3];
        var indices = new int[6 * quads];
        // Index 8, for example, belongs to quad 1 and becomes 4 + corners[2] = 6.
        for (int i = 0; i < indices.Length; i++) indices[i] = i / 6 * 4 + corners[i % 6];
        mesh.SetIndices(indices);
        return mesh;
    }

    void DestroyTraceMesh()
    {
        if (m_traceRenderer == null) return;
        m_traceRenderer.Mesh!.Destroy();
        m_traceRenderer.Owner.Destroy();
    }

    /// <summary>
    /// FadeOutAt is when the fade begins; the trace is removed m_traceFadeOut later. Without a
    /// lifetime it is infinite until AddDecal retires the trace.
    /// </summary>
    readonly record struct Trace(Mark Mark, double Born, double FadeOutAt);
}
