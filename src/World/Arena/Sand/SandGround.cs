using System.Numerics;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;
using Foundation.Audio;

namespace Core.Gameplay;

/// <summary>
/// Sand below the tables: a toy that lands in it doesn't break, but digs in and fades. What hits it leaves an imprint: a crater of
/// the <see cref="SandTerrain"/> beside it, or without one a decal and a painted heap.
/// </summary>
public sealed class SandGround : Component
{
    /// <summary>Tolerance added to <see cref="JarBreakHeight"/>.</summary>
    public const float JarBreakSlack = 0.1f;

    /// <summary>With less of its slide left, a body's heap keeps its shape.</summary>
    const float HeapRefitMinDecay = 0.01f;

    /// <summary>The shares of their tiles that the imprints' pictures cover.</summary>
    const float TileFootprint = 0.62f, RidgeLength = 0.66f, TroughWidth = 0.3f, TroughLength = 0.61f, PitRadius = 0.38f;

    /// <summary>The shares of a body's width that press into the sand.</summary>
    const float RidgeWidthShare = 0.6f, TroughWidthShare = 0.6f, PitWidthShare = 0.7f;

    /// <summary>Where along its skid mark a body comes to rest.</summary>
    const float SkidRestV = -0.35f;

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

    /// <summary>The size of an imprint for each unit of its body.</summary>
    [Authored] float m_traceScale = 1.6f;

    [Authored] Vector2 m_traceRadiusRange = new(0.4f, 2.4f);

    /// <summary>Seconds until an imprint begins to fade; 0 for never.</summary>
    [Authored] float m_traceLifetime = 6;

    [Authored] float m_traceFadeOut = 5;

    /// <summary>
    /// A body lies on a face if an axis is more upright than the first, on an edge if one is less than the second.
    /// </summary>
    [Authored] float m_faceCosine = 0.94f, m_edgeCosine = 0.35f;

    /// <summary>A body that slides further than this share of its size leaves a skid mark.</summary>
    [Authored] float m_skidMinShare = 0.6f;

    /// <summary>Depth of the crater that the reference mass presses with the reference radius.</summary>
    [Authored] float m_terrainTraceDepth = 0.24f;

    [Authored] float m_terrainReferenceMass = 1, m_terrainReferenceRadius = 0.5f;
    [Authored] Vector2 m_terrainPressureRange = new(0.4f, 2.5f);

    /// <summary>No crater is deeper than this share of its smaller radius.</summary>
    [Authored] float m_terrainTraceMaxDepthShare = 0.6f;

    /// <summary>Without a terrain: shows the imprints.</summary>
    [Authored] Material? m_traceMaterial;

    /// <summary>The world height of decals, and the lowest height at which dust spawns.</summary>
    [Authored] float m_traceHeight = 0.062f;

    [Authored] float m_traceHeightJitter = 0.012f;
    [Authored] float m_traceOpacity = 0.65f;
    [Authored] float m_traceFadeIn;

    /// <summary>The most decals that are shown at full strength.</summary>
    [Authored] int m_maxTraces = 48;

    readonly List<Landed> m_landed = [];

    SandDecals? m_decals;

    /// <summary>The level that the current traces belong to.</summary>
    Level? m_level;

    bool m_killYApplied;
    float m_originalKillY;

    /// <summary>In the order of the decals' tiles: three in the upper row, three in the lower one.</summary>
    public enum Imprint { Bowl, Slab, Ridge, Pit, Trough, Skid }

    /// <summary>The sand of the open arena; null elsewhere.</summary>
    public static SandGround? Active { get; private set; }

    /// <summary>Jars that fall no further than this below their table stay whole.</summary>
    [Authored] public float JarBreakHeight { get; set; } = 3;

    /// <summary>Count how high a jar was thrown, and not only where it stood.</summary>
    [Authored] public bool JarFallCountsFlight { get; set; }

    public SandTerrain? ActiveTerrain => m_terrain != null && m_terrain.IsActiveAndEnabled ? m_terrain : null;

    public GroundPatches? Patches => m_patches;

    public int DecalCount => m_decals?.Count ?? 0;

    public override void OnEnable()
    {
        Active = this;
        if (m_terrain == null) m_terrain = Get<SandTerrain>();
        if (m_patches == null) m_patches = Get<GroundPatches>();
    }

    public override void OnUpdate()
    {
        if (LevelInPlay.Current != null) FollowLevel(LevelInPlay.Current);
        UpdateLanded();
        m_decals?.Update();
    }

    public override void OnDisable()
    {
        if (ReferenceEquals(Active, this)) Active = null;
        ClearAll();
        m_decals?.Destroy();
        m_decals = null;
        var controller = LevelInPlay.Current;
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

    void FollowLevel(LevelInPlay controller)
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
        m_decals?.Clear();
    }

    void PlayDust(Vector3 point, float speed)
    {
        if (speed < m_dustMinSpeed) return;
        if (m_landingSfx != null)
            SfxPlayer.Instance.PlaySfx(m_landingSfx, MathF.Max(LevelInPlay.ImpactStrength(speed, point), 0.35f));
        Vfx.SpawnTransientFull(m_dustVfx, point with { Y = MathF.Max(point.Y, m_traceHeight) }, Quaternion.Identity);
    }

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

    /// <summary>The imprint of a toy that slides so far after landing.</summary>
    public Mark MarkOf(Obstacle obstacle, in Bounds bounds, Vector3 slide)
    {
        var (rest, place) = (bounds.Center + slide, obstacle.Owner);
        float radius = MathF.Max(bounds.Extents.X, bounds.Extents.Z), way = slide.Length();
        if (radius > 0.001f && way > radius * m_skidMinShare)
        {
            var back = -slide / way;
            var radii = new Vector2(radius * m_traceScale, MathF.Max(radius * m_traceScale, radius + way));
            return new Mark(Imprint.Skid, rest - back * SkidRestV * radii.Y, Vector3.Cross(Vector3.UnitY, back), back, radii);
        }

        var local = BodyShapes.Measure(obstacle.RendererRoot!, place.WorldToLocal);
        var half = local.IsEmpty ? new Vector3(0.25f) : local.Extents * Vector3.Abs(place.LossyScale);
        var kind = obstacle.Kind;
        var (imprint, along, size) = (kind != null ? kind.Print : default) switch
        {
            SandPrint.Cylinder => CylinderImprint(place, half),
            SandPrint.Box => BoxImprint(place, half),
            _ => (Imprint.Bowl, Vector3.UnitX, new Vector2(bounds.Extents.X, bounds.Extents.Z)),
        };
        var right = ArenaSpace.Flatten(along, Vector3.UnitX);
        var forward = Vector3.Cross(right, Vector3.UnitY);
        float away = forward.Z < 0 ? -1 : 1;
        return new Mark(imprint, rest, away * right, away * forward, size * m_traceScale);
    }

    (Imprint, Vector3 Along, Vector2 Size) CylinderImprint(SceneObject place, Vector3 half)
    {
        float radius = MathF.Max(half.X, half.Z);
        if (MathF.Abs(place.Up.Y) > m_faceCosine) return (Imprint.Bowl, Vector3.UnitX, new Vector2(radius));
        return (Imprint.Trough, place.Up,
            TileFootprint * new Vector2(half.Y / TroughLength, radius / TroughWidth * TroughWidthShare));
    }

    (Imprint, Vector3 Along, Vector2 Size) BoxImprint(SceneObject place, Vector3 half)
    {
        ReadOnlySpan<Vector3> axes = [place.Right, place.Up, place.Forward];
        var upright = Vector3.Abs(new Vector3(axes[0].Y, axes[1].Y, axes[2].Y));
        var (most, middle, least) = (0, 1, 2);
        if (upright[middle] > upright[most]) (most, middle) = (middle, most);
        if (upright[least] > upright[middle]) (middle, least) = (least, middle);
        if (upright[middle] > upright[most]) (most, middle) = (middle, most);

        if (upright[most] > m_faceCosine) return (Imprint.Slab, axes[middle], new Vector2(half[middle], half[least]));
        if (upright[least] < m_edgeCosine)
        {
            float width = (half[most] + half[middle]) / 2 * RidgeWidthShare;
            return (Imprint.Ridge, axes[least], new Vector2(half[least] * TileFootprint / RidgeLength, width));
        }

        float smallest = MathF.Min(half.X, MathF.Min(half.Y, half.Z));
        return (Imprint.Pit, Vector3.UnitX, new Vector2(smallest * TileFootprint / PitRadius * PitWidthShare));
    }

    void StampLanding(Obstacle obstacle, in Bounds bounds, Vector3 slide, float mass) =>
        AddTrace(MarkOf(obstacle, bounds, slide), keepBehindZ: bounds.Min.Z + slide.Z, mass);

    void AddBowl(Vector3 center, float radius)
    {
        if (radius <= 0) return;
        AddTrace(new Mark(Imprint.Bowl, center, Vector3.UnitX, Vector3.UnitZ, new Vector2(radius)),
            float.NegativeInfinity, mass: 0);
    }

    /// <param name="mark">What to leave.</param>
    /// <param name="keepBehindZ">The body's near side, which a decal hardly passes.</param>
    /// <param name="mass">The mass that presses the crater; 0 for the usual depth.</param>
    void AddTrace(Mark mark, float keepBehindZ, float mass)
    {
        var radii = new Vector2(ClampToRange(mark.Radii.X, m_traceRadiusRange), ClampToRange(mark.Radii.Y, m_traceRadiusRange));
        if (ActiveTerrain == null)
        {
            AddDecal(mark with { Radii = radii }, keepBehindZ);
            return;
        }

        float depth = MathF.Min(
            m_terrainTraceDepth * Pressure(mass, radii), m_terrainTraceMaxDepthShare * MathF.Min(radii.X, radii.Y));
        ActiveTerrain.AddCrater(mark.Center, mark.Right, mark.Forward, radii, depth, fadeIn: 0, m_traceLifetime, m_traceFadeOut);
    }

    float Pressure(float mass, Vector2 radii)
    {
        if (mass <= 0) return 1;
        float reference = m_terrainReferenceMass / (MathF.PI * m_terrainReferenceRadius * m_terrainReferenceRadius);
        float pressure = mass / MathF.Max(MathF.PI * radii.X * radii.Y, 0.001f) / reference;
        return ClampToRange(pressure, m_terrainPressureRange with { X = MathF.Max(m_terrainPressureRange.X, 0.01f) });
    }

    void AddDecal(Mark mark, float keepBehindZ)
    {
        if (m_traceMaterial == null) return;
        m_decals ??= new SandDecals(Owner, m_traceMaterial, m_maxTraces)
        {
            Opacity = m_traceOpacity,
            FadeIn = m_traceFadeIn,
            Lifetime = m_traceLifetime,
            FadeOut = m_traceFadeOut,
        };
        m_decals.Add(mark, m_traceHeight + Rng.Shared.Value * m_traceHeightJitter, keepBehindZ);
    }

    /// <summary>An imprint in its place, with its radii along the two level axes.</summary>
    public readonly record struct Mark(Imprint Imprint, Vector3 Center, Vector3 Right, Vector3 Forward, Vector2 Radii);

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
