using System.Numerics;
using Engine.Loop;
using Engine.Maths;
using Foundation.Audio;

namespace Core.Gameplay;

/// <summary>
/// Sand below the tables: a toy that lands in it doesn't break, but digs in and fades. What hits it leaves an imprint: a crater of
/// the <see cref="SandTerrain"/> beside it, or without one a decal and a painted heap.
/// </summary>
public sealed partial class SandGround : Component
{
    /// <summary>Tolerance added to <see cref="JarBreakHeight"/>.</summary>
    public const float JarBreakSlack = 0.1f;

    /// <summary>How far below 0 the level's kill height lies, so that toys that dig in aren't removed.</summary>
    [Authored] float m_killDepth = 2;

    [Authored] SandTerrain? m_terrain;
    [Authored] GroundPatches? m_patches;

    /// <summary>Radii of the bowls that balls and explosions leave; 0 for none.</summary>
    [Authored] float m_ballTraceRadius = 0.56f, m_explosionTraceRadius = 1.8f;

    [Authored] SceneObject? m_dustVfx;
    [Authored] SfxAsset? m_landingSfx;

    /// <summary>Slower landings make no effect and no sound.</summary>
    [Authored] float m_dustMinSpeed = 2.5f;

    /// <summary>How far in front of a heap its dust rises.</summary>
    [Authored] float m_dustClearance = 0.35f;

    /// <summary>The level that the current traces belong to.</summary>
    Level? m_level;

    bool m_killYApplied;
    float m_originalKillY;

    static SandGround() => FreshStart.Add(static () => Active = null);

    /// <summary>The sand of the open arena; null elsewhere.</summary>
    public static SandGround? Active { get; private set; }

    /// <summary>Jars that fall no further than this below their table stay whole.</summary>
    [Authored] public float JarBreakHeight { get; set; } = 3;

    /// <summary>Count how high a jar was thrown, and not only where it stood.</summary>
    [Authored] public bool JarFallCountsFlight { get; set; }

    public SandTerrain? ActiveTerrain => m_terrain != null && m_terrain.IsActiveAndEnabled ? m_terrain : null;

    public GroundPatches? Patches => m_patches;

    public override void OnEnable()
    {
        Active = this;
        if (m_terrain == null) m_terrain = Get<SandTerrain>();
        if (m_patches == null) m_patches = Get<GroundPatches>();
    }

    public override void OnUpdate()
    {
        if (LevelController.Instance != null) FollowLevel(LevelController.Instance);
        UpdateLanded();
        UpdateTraces();
    }

    public override void OnDisable()
    {
        if (ReferenceEquals(Active, this)) Active = null;
        ClearAll();
        DestroyTraceMesh();
        var controller = LevelController.Instance;
        if (m_killYApplied && controller != null && Mathx.Approximately(controller.KillY, -m_killDepth))
            controller.KillY = m_originalKillY;
        m_killYApplied = false;
    }

    /// <summary>Whether a jar stays whole, by how high it stood and how high it flew.</summary>
    public bool KeepsJar(float restHeight, float peakHeight) =>
        (JarFallCountsFlight ? MathF.Max(restHeight, peakHeight) : restHeight) <= JarBreakHeight + JarBreakSlack;

    /// <summary>A toy broke on the sand.</summary>
    public void OnObstacleBreak(Vector3 point, float impactSpeed) => PlayDust(point, impactSpeed);

    public void OnGroundExplosion(Vector3 position) => AddBowl(position, m_explosionTraceRadius);

    /// <summary>A ball fell on the sand.</summary>
    public void OnBallHit(Vector3 point, float speed)
    {
        if (speed < m_dustMinSpeed) return;
        PlayDust(point, speed);
        AddBowl(point, m_ballTraceRadius);
    }

    void FollowLevel(LevelController controller)
    {
        if (!m_killYApplied) (m_killYApplied, m_originalKillY, controller.KillY) = (true, controller.KillY, -m_killDepth);
        if (ReferenceEquals(controller.CurrentLevel, m_level)) return;
        m_level = controller.CurrentLevel;
        ClearAll();
    }

    void ClearAll()
    {
        if (ActiveTerrain != null) ActiveTerrain.ClearTransient();
        while (m_landed.Count > 0) EndLanding(m_landed.Count - 1, heapFade: 0);
        m_traces.Clear();
    }

    void PlayDust(Vector3 point, float speed)
    {
        if (speed < m_dustMinSpeed) return;
        if (m_landingSfx != null)
            SfxPlayer.Instance.PlaySfx(m_landingSfx, MathF.Max(LevelController.ImpactStrength(speed, point), 0.35f));
        Vfx.SpawnTransientFull(m_dustVfx, point with { Y = MathF.Max(point.Y, m_traceHeight) }, Quaternion.Identity);
    }
}
