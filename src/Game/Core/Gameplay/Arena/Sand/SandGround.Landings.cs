using System.Numerics;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Toys in the sand. They have left the simulation: they slide to a halt, sink in and fade.</summary>
public sealed partial class SandGround
{
    /// <summary>With less of its slide left, a body's heap keeps its shape.</summary>
    const float HeapRefitMinDecay = 0.01f;

    /// <summary>How deep a body digs in, as a share of its height.</summary>
    [Authored] float m_sinkFraction = 0.3f;

    [Authored] Vector2 m_sinkDepthRange = new(0.12f, 0.55f);
    [Authored] float m_sinkDuration = 0.35f;

    /// <summary>The speed at which it keeps sinking afterwards.</summary>
    [Authored] float m_diveSpeed = 0.22f;

    /// <summary>The shares of its speed and its spin that a body keeps, and the seconds in which they decay.</summary>
    [Authored] float m_skid = 0.35f, m_spin = 0.25f, m_skidTime = 0.12f;

    /// <summary>Until it begins to fade, other things still collide with it.</summary>
    [Authored] float m_fadeDelay;

    [Authored] float m_fadeDuration = 0.8f;
    [Authored] Material? m_fadingShadowMaterial;

    /// <summary>Without a terrain: depth-only twins write the depth of sinking bodies.</summary>
    [Authored] bool m_depthPrepass;

    [Authored] Material? m_depthPrepassMaterial;
    [Authored] float m_heapFadeIn = 0.25f, m_heapFadeOut = 0.6f;

    readonly List<Landed> m_landed = [];

    /// <summary>Takes over a toy that has landed. False if it has nothing that could sink in.</summary>
    public bool Catch(Obstacle? obstacle, Vector3 point, float impactSpeed)
    {
        if (obstacle == null || obstacle.RendererRoot == null) return false;
        float mass = obstacle.Body != null ? obstacle.Body.Mass : 0;
        if (!obstacle.BeginSandLanding(out var velocity, out var spin, keepCollisions: m_fadeDelay > 0)) return false;
        var bounds = BodyShapes.Measure(obstacle.RendererRoot, Matrix4x4.Identity);
        if (bounds.IsEmpty) bounds = Bounds.Around(obstacle.Owner.Position, new Vector3(0.5f));
        var landed = new Landed(obstacle.Owner, obstacle.RendererRoot)
        {
            Slide = velocity with { Y = 0 } * m_skid,
            Spin = spin * m_spin,
            Sink = ClampToRange(bounds.Size.Y * m_sinkFraction, m_sinkDepthRange),
            Obstacle = m_fadeDelay > 0 ? obstacle : null,
        };
        if (ActiveTerrain == null) PaintHeap(landed);
        m_landed.Add(landed);
        StampLanding(obstacle, bounds, landed.Slide * m_skidTime, mass);
        PlayDust(landed.Heap is { } heap ? heap.FrontEdge + heap.ToCamera * m_dustClearance : point, impactSpeed);
        return true;
    }

    /// <summary>The toy lies in the sand.</summary>
    public bool Holds(Obstacle obstacle)
    {
        foreach (var landed in m_landed)
        {
            if (ReferenceEquals(landed.Root, obstacle.Owner)) return true;
        }

        return false;
    }

    /// <summary>The body is transparent from the start, so that it can be sorted among the heaps.</summary>
    void PaintHeap(Landed landed)
    {
        bool hasPrepass = m_depthPrepass && m_depthPrepassMaterial != null;
        landed.PrepareFade(m_fadingShadowMaterial, hasPrepass ? m_depthPrepassMaterial : null);
        landed.SetAlpha(1);
        landed.Heap = m_patches != null ? m_patches.AddMound(landed.Visual, landed.Root, landed.Sink) : null;
        if (landed.Heap != null) landed.Heap.BodyTransparent = true;
    }

    void UpdateLanded()
    {
        for (int i = m_landed.Count - 1; i >= 0; i--)
        {
            var landed = m_landed[i];
            if (landed.Root != null && landed.Visual != null)
            {
                Move(landed, Time.Delta);
                if (Fade(landed)) continue;
            }

            EndLanding(i, m_heapFadeOut);
        }
    }

    void Move(Landed landed, float seconds)
    {
        landed.Age += seconds;
        float decay = MathF.Exp(-landed.Age / m_skidTime), progress = Math.Clamp(landed.Age / m_sinkDuration, 0, 1);
        float sunk = landed.Sink * (1 - MathF.Pow(1 - progress, 3));
        float drop = sunk - landed.Sunk + seconds * m_diveSpeed * Mathx.SmoothStep(progress);
        var rotation = landed.Root.Rotation;
        float spin = landed.Spin.Length();
        if (spin > 1e-5f) rotation = Quaternion.CreateFromAxisAngle(landed.Spin / spin, seconds * decay * spin) * rotation;
        landed.Root.SetPlace(landed.Root.Position + seconds * decay * landed.Slide - drop * Vector3.UnitY, rotation);
        landed.Sunk = sunk;

        if (landed.Heap == null || m_patches == null) return;
        landed.Heap.Alpha = ArenaSpace.Eased(landed.Age, m_heapFadeIn);
        if ((decay > HeapRefitMinDecay || landed.Heap.Partial) && ActiveTerrain == null)
            m_patches.RefitMound(landed.Heap, landed.Visual, MathF.Max(landed.Sink - sunk, 0));
    }

    /// <summary>False once nothing is left to see.</summary>
    bool Fade(Landed landed)
    {
        if (landed.Age < m_fadeDelay) return true;
        if (landed.Obstacle != null) landed.Obstacle.EndSandCollisions();
        landed.Obstacle = null;
        landed.PrepareFade(m_fadingShadowMaterial, depthMaterial: null);
        landed.SetAlpha(1 - ArenaSpace.Eased(landed.Age - m_fadeDelay, m_fadeDuration));
        return landed.Age < m_fadeDelay + m_fadeDuration;
    }

    void EndLanding(int index, float heapFade)
    {
        var landed = m_landed[index];
        m_landed.RemoveAt(index);
        if (landed.Root != null) landed.Root.Destroy();
        if (m_patches != null) m_patches.ReleaseMound(landed.Heap, heapFade);
    }

    static float ClampToRange(float value, Vector2 range) => Math.Clamp(value, range.X, MathF.Max(range.X, range.Y));

    sealed class Landed(SceneObject root, SceneObject visual)
    {
        readonly ShadowFader m_shadowFader = new();
        readonly DepthFader m_depthFader = new();
        BrokenPieceFader? m_fader;

        public SceneObject Root { get; } = root;

        public SceneObject Visual { get; } = visual;

        public Vector3 Slide { get; init; }

        /// <summary>Angular velocity, in radians a second.</summary>
        public Vector3 Spin { get; init; }

        /// <summary>How deep it will dig in.</summary>
        public float Sink { get; init; }

        public float Sunk { get; set; }

        public float Age { get; set; }

        /// <summary>Set only while other things still collide with it.</summary>
        public Obstacle? Obstacle { get; set; }

        public GroundPatches.Mound? Heap { get; set; }

        /// <summary>The twins take the shadows first; otherwise the fader would switch the body's own on again.</summary>
        public void PrepareFade(Material? shadowMaterial, Material? depthMaterial)
        {
            if (m_fader != null) return;
            m_shadowFader.Add(Visual, shadowMaterial);
            m_fader = new BrokenPieceFader();
            m_fader.AddHierarchy(Visual, writeDepth: depthMaterial == null);
            m_depthFader.Add(Visual, depthMaterial);
        }

        public void SetAlpha(float alpha)
        {
            m_fader!.SetAlpha(alpha, m_shadowFader.Count > 0 ? 0 : ObstacleBreakSettings.Current.ShadowCutoffAlpha);
            m_shadowFader.SetAlpha(alpha);
            m_depthFader.SetAlpha(alpha);
        }
    }
}
