using System.Numerics;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>
/// The water of an arena, in place of its ground. A toy counts as cleared when it touches the surface; then it floats, soaks and
/// sinks. The material draws the waves, while physics knows only a level plane.
/// </summary>
[ExecutionOrder(ArenaSpace.FloorOrder)]
public sealed partial class WaterSurface : Component
{
    MeshRenderer? m_surfaceRenderer;
    Ground? m_ground;
    bool m_groundWasActive;
    bool m_killYApplied;
    float m_originalKillY;
    float m_authoredSurfaceHeight;

    static WaterSurface() => FreshStart.Add(static () => (Instance, LevelWaterline) = (null, float.NaN));

    /// <summary>The water of the open arena; null on land.</summary>
    public static WaterSurface? Instance { get; private set; }

    /// <summary>The height at which the level's boats float; NaN without boats, and then the arena decides.</summary>
    public static float LevelWaterline { get; set; } = float.NaN;

    public float SurfaceHeight => m_surfaceHeight;

    /// <summary>Where rings and wakes lie, so that no wave covers them.</summary>
    public float FoamHeight => m_surfaceHeight + WaveCrest() + m_floatRingHeightOffset;

    /// <summary>Nobody else has moved the level's kill height since the water set it.</summary>
    bool OwnsKillY => m_killYApplied && LevelController.Instance != null
        && Mathx.Approximately(LevelController.Instance.KillY, m_surfaceHeight - m_killDepth);

    public override void OnCreate()
    {
        Instance = this;
        m_authoredSurfaceHeight = m_surfaceHeight;
        if (Layers.TryFind("BrokenPieces", out int layer)) m_brokenPiecesLayer = layer;
        m_surfaceRenderer = Get<MeshRenderer>();
        BuildMesh();

        float lead = MathF.Max(0, m_splashLead);
        var volume = Owner.GetOrAdd<BoxCollider>();
        volume.IsTrigger = true;
        volume.Center = new Vector3(0, (lead - m_volumeDepth) / 2, m_nearZ + m_size.Y / 2);
        volume.Size = new Vector3(m_size.X, lead + m_volumeDepth, m_size.Y);
        var body = Owner.GetOrAdd<Rigidbody>();
        (body.IsKinematic, body.UsesGravity) = (true, false);
        ArenaSpace.AlignToWorld(Owner, m_surfaceHeight);
    }

    public override void OnStart()
    {
        FindBackdrop();
        m_ground = Scenes.FindComponent<Ground>();
        if (m_ground != null)
        {
            m_groundWasActive = m_ground.Owner.ActiveSelf;
            m_ground.Owner.SetActive(false);
        }

        if (LevelController.Instance != null)
        {
            (m_originalKillY, m_killYApplied) = (LevelController.Instance.KillY, true);
            LevelController.Instance.KillY = m_surfaceHeight - m_killDepth;
        }

        FollowLevel();
    }

    public override void OnLateUpdate()
    {
        FollowLevel();
        PlaceBackdrop();
    }

    public override void OnDestroy()
    {
        if (ReferenceEquals(Instance, this)) Instance = null;
        if (m_ground != null) m_ground.Owner.SetActive(m_groundWasActive);
        if (OwnsKillY) LevelController.Instance!.KillY = m_originalKillY;
        if (m_mesh != null) m_mesh.Destroy();
        if (!m_hideTablePoles) return;
        foreach (var platform in Platform.Alive) platform.SetPoleVisible(true);
    }

    /// <summary>How far the highest wave rises above the level.</summary>
    public float WaveCrest()
    {
        var material = m_surfaceRenderer != null ? m_surfaceRenderer.Material : null;
        if (material == null) return 0;
        return MathF.Abs(material.Values.GetVector(WaterMaterial.WaveAValue).W)
            + MathF.Abs(material.Values.GetVector(WaterMaterial.WaveBValue).W);
    }

    /// <summary>Whether a segment passes below the surface, and at which fraction of its length.</summary>
    public bool CrossesSurface(Vector3 from, Vector3 to, out float fraction)
    {
        fraction = 0;
        if (!(from.Y >= m_surfaceHeight && to.Y < m_surfaceHeight)) return false;
        fraction = (from.Y - m_surfaceHeight) / (from.Y - to.Y);
        var point = Vector3.Lerp(from, to, fraction);
        return MathF.Abs(point.X) <= m_size.X / 2 && point.Z >= m_nearZ && point.Z <= m_nearZ + m_size.Y;
    }

    void FollowLevel()
    {
        ApplyLevelWaterline();
        ArenaSpace.AlignToWorld(Owner, m_surfaceHeight);
        SyncTables();
    }

    void ApplyLevelWaterline()
    {
        float target = float.IsNaN(LevelWaterline) ? m_authoredSurfaceHeight : LevelWaterline;
        if (Mathx.Approximately(m_surfaceHeight, target)) return;
        if (OwnsKillY) LevelController.Instance!.KillY = target - m_killDepth;
        m_surfaceHeight = target;
    }

    Vector3 OnSurface(Vector3 point) => point with { Y = m_surfaceHeight };
}
