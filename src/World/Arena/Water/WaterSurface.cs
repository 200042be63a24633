using System.Numerics;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Loop;
using Engine.Maths;
using Foundation.Audio;
using Foundation.Feedbacks;

namespace Core.Gameplay;

/// <summary>
/// The water of an arena, in place of its ground. A toy counts as cleared when it touches the surface; then it floats, soaks and
/// sinks. The material draws the waves, while physics knows only a level plane. Lengths are in world units.
/// </summary>
[ExecutionOrder(ArenaSpace.FloorOrder)]
public sealed class WaterSurface : Component
{
    public const int MaxSplashInstances = 64;

    /// <summary>The largest share of a velocity that drag removes in one step.</summary>
    const float MaxDragShare = 0.9f;

    [Authored] float m_surfaceHeight = 2.6f;

    /// <summary>Across, centred on x = 0, and in depth from <see cref="m_nearZ"/> on.</summary>
    [Authored] Vector2 m_size = new(120, 102);

    [Authored] float m_nearZ = -60;

    /// <summary>Columns of the grid, and rows of its near band.</summary>
    [Authored] Vector2 m_resolution = new(48, 48);

    /// <summary>Depth of the evenly divided near band; 0 for the whole depth. Rows behind it grow.</summary>
    [Authored] float m_detailDepth;

    [Authored] float m_farRowGrowth = 1.3f;
    [Authored] bool m_pushBackdropBehind = true;
    [Authored] float m_backdropMargin = 10;

    /// <summary>Floaters are removed at this depth, or this share of the view's height below its lower edge.</summary>
    [Authored] float m_volumeDepth = 16, m_offscreenMargin = 0.05f;

    [Authored] float m_killDepth = 14;

    /// <summary>How far above the surface falling bodies are noticed.</summary>
    [Authored] float m_splashLead = 1;

    /// <summary>The share of a fresh floater that lies under water.</summary>
    [Authored] float m_floatSubmersion = 0.5f;

    /// <summary>Seconds of full buoyancy, and then until only <see cref="m_settledBuoyancy"/> is left.</summary>
    [Authored] float m_floatTime, m_waterlogTime = 1.5f;

    /// <summary>As a share of the weight: below 1 a body sinks.</summary>
    [Authored] float m_settledBuoyancy = 0.55f;

    /// <summary>Down to this depth the entry drag holds, below it the main one.</summary>
    [Authored] float m_entryDepth = 1;

    [Authored] float m_entryLinearDrag = 4.5f, m_mainLinearDrag = 4.5f;

    /// <summary>The depth over which drag sets in.</summary>
    [Authored] float m_contactRamp = 0.15f;

    /// <summary>The shares of downward and of sideways speed that hitting the surface takes.</summary>
    [Authored] float m_entrySlam = 0.5f, m_entrySlamHorizontal = 0.25f;

    [Authored] float m_angularDrag = 3, m_obstacleAngularDrag = 8;
    [Authored] float m_pieceDragMultiplier = 1.5f;

    /// <summary>Seconds after which a ball or toy counts as sunk; 0 for never.</summary>
    [Authored] float m_maxFloatTime = 30;

    [Authored] bool m_breakOnImpact, m_explodersDetonate;

    /// <summary>How much of a fresh floater's buoyancy toys get, from 0 to 1.</summary>
    [Authored] float m_obstacleBob;

    /// <summary>Opacity over <see cref="m_sinkFadeDuration"/> seconds since entry.</summary>
    [Authored] Curve m_sinkFade = new(new CurveKey(0, 1), new CurveKey(0.25f, 1), new CurveKey(1, 0));

    [Authored] float m_sinkFadeDuration = 3;
    [Authored] float m_bobRippleInterval = 0.5f;

    /// <summary>The default splash: for ripples, and for bodies without one of their own.</summary>
    [Authored] public WaterSplash? SplashPrefab { get; private set; }

    /// <summary>Ripples and the splashes of pieces don't make a pool larger than this.</summary>
    [Authored] public int SplashPoolSize { get; private set; } = 16;

    /// <summary>Seconds that a splash starts ahead of the contact.</summary>
    [Authored] public float SplashLeadTime { get; private set; } = 0.03f;

    /// <summary>
    /// A body tilted by at most this many degrees lands flat; its splash is delayed until its centre goes under.
    /// </summary>
    [Authored] public float FlatLandingAngle { get; private set; } = 15;

    [Authored] public float FlatSplashMaxDelay { get; private set; } = 0.5f;

    /// <summary>The speeds of the weakest and the strongest splash.</summary>
    [Authored] public float SplashMinSpeed { get; private set; } = 3;

    [Authored] public float SplashMaxSpeed { get; private set; } = 22;

    [Authored] public float PieceSplashScale { get; private set; } = 0.35f;
    [Authored] public float PieceSplashInterval { get; private set; } = 0.12f;
    [Authored] public Feedback? SplashFeedback { get; private set; }
    [Authored] public Feedback? PlipFeedback { get; private set; }
    [Authored] public Feedback? HeavySplashFeedback { get; private set; }
    [Authored] public float HeavySplashStrength { get; private set; } = 0.55f;
    [Authored] public float HapticMinIntensity { get; private set; } = 0.6f;
    [Authored] public List<SplashSfxTier> SplashSfxByLength { get; private set; } = [];

    /// <summary>For the rings round poles, and round hulls unless they have their own.</summary>
    [Authored] public Material? FloatRingMaterial { get; private set; }

    [Authored] Material? m_hullRingMaterial;
    [Authored] public Material? WakeMaterial { get; private set; }
    [Authored] public float FloatRingWidth { get; private set; } = 0.9f;
    [Authored] public float HullRingWidth { get; private set; } = 0.6f;
    [Authored] float m_floatRingHeightOffset = 0.02f;
    [Authored] public float HullRingFadeTime { get; private set; } = 0.25f;
    [Authored] public bool BoatWakes { get; private set; } = true;

    /// <summary>A wake's width as a share of the hull's, and its head as a share of the way from the middle to the bow.</summary>
    [Authored] float m_wakeWidthScale = 0.9f, m_wakeBowOffset = 1;

    [Authored] float m_wakeSpread = 2, m_wakeSpreadLength = 4;
    [Authored] float m_wakeLifetime = 1.6f, m_wakeSpacing = 0.3f, m_wakeTailFeather = 2.5f;
    [Authored] public bool HideTablePoles { get; private set; }

    /// <summary>How far under the surface poles must reach.</summary>
    [Authored] public float PoleSubmersion { get; private set; } = 0.5f;

    readonly WaterSplashes m_splashes;
    readonly WaterCollars m_collars;
    readonly List<ApproachingBody> m_approaching = new(16);
    readonly Dictionary<Rigidbody, ApproachingBody> m_approachingByBody = [];
    readonly List<Floater> m_floaters = new(32);
    readonly HashSet<Rigidbody> m_tracked = [];
    int m_brokenPiecesLayer = -1;

    /// <summary>Seconds of physics; it stands still while a lost level is frozen.</summary>
    float m_clock;

    Mesh? m_mesh;
    PaintedBackdrop? m_backdrop;
    MeshRenderer? m_surfaceRenderer;
    Ground? m_ground;
    bool m_groundWasActive;
    bool m_killYApplied;
    float m_originalKillY;
    float m_authoredSurfaceHeight;

    public WaterSurface() => (m_splashes, m_collars) = (new WaterSplashes(this), new WaterCollars(this));

    /// <summary>The water of the open arena; null on land.</summary>
    public static WaterSurface? Instance { get; private set; }

    /// <summary>The height at which the level's boats float; NaN without boats, and then the arena decides.</summary>
    public static float LevelWaterline { get; set; } = float.NaN;

    public float SurfaceHeight => m_surfaceHeight;

    /// <summary>Where rings and wakes lie, so that no wave covers them.</summary>
    public float FoamHeight => m_surfaceHeight + WaveCrest() + m_floatRingHeightOffset;

    public Material? HullRingMaterial => m_hullRingMaterial != null ? m_hullRingMaterial : FloatRingMaterial;

    public int FloaterCount => m_floaters.Count;

    /// <summary>Nobody else has moved the level's kill height since the water set it.</summary>
    bool OwnsKillY => m_killYApplied && LevelInPlay.Current != null
        && Mathx.Approximately(LevelInPlay.Current.KillY, m_surfaceHeight - m_killDepth);

    public override void OnCreate()
    {
        Instance = this;
        m_authoredSurfaceHeight = m_surfaceHeight;
        if (Layers.TryFind("BrokenPieces", out int layer)) m_brokenPiecesLayer = layer;
        m_surfaceRenderer = Get<MeshRenderer>();
        m_mesh = WaterMesh.Build(m_size, m_nearZ, m_resolution, m_detailDepth, m_farRowGrowth);
        if (m_surfaceRenderer != null) m_surfaceRenderer.Mesh = m_mesh;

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
        if (m_pushBackdropBehind) m_backdrop = PaintedBackdrop.FindFor(Owner);
        m_ground = Scenes.FindComponent<Ground>();
        if (m_ground != null)
        {
            m_groundWasActive = m_ground.Owner.ActiveSelf;
            m_ground.Owner.SetActive(false);
        }

        if (LevelInPlay.Current != null)
        {
            (m_originalKillY, m_killYApplied) = (LevelInPlay.Current.KillY, true);
            LevelInPlay.Current.KillY = m_surfaceHeight - m_killDepth;
        }

        FollowLevel();
    }

    public override void OnPhysicsStep()
    {
        if (Physics.IsSteppedByScript) return;
        m_clock += Time.PhysicsStep;
        WatchApproaching();
        for (int i = m_floaters.Count - 1; i >= 0; i--)
        {
            var floater = m_floaters[i];
            if (floater.Who.IsGone) RemoveFloater(i);
            else if (!Float(floater)) Sink(i);
        }
    }

    public override void OnLateUpdate()
    {
        FollowLevel();
        m_backdrop?.PushBehind(m_nearZ + m_size.Y + m_backdropMargin);
    }

    public override void OnDestroy()
    {
        if (ReferenceEquals(Instance, this)) Instance = null;
        if (m_ground != null) m_ground.Owner.SetActive(m_groundWasActive);
        if (OwnsKillY) LevelInPlay.Current!.KillY = m_originalKillY;
        if (m_mesh != null) m_mesh.Destroy();
        if (!HideTablePoles) return;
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
        m_collars.Sync();
    }

    void ApplyLevelWaterline()
    {
        float target = float.IsNaN(LevelWaterline) ? m_authoredSurfaceHeight : LevelWaterline;
        if (Mathx.Approximately(m_surfaceHeight, target)) return;
        if (OwnsKillY) LevelInPlay.Current!.KillY = target - m_killDepth;
        m_surfaceHeight = target;
    }

    internal Vector3 OnSurface(Vector3 point) => point with { Y = m_surfaceHeight };

    public override void OnTriggerEnter(Collider other)
    {
        var body = other.Body;
        if (body == null || body.IsKinematic || m_tracked.Contains(body)) return;
        if (!m_approachingByBody.TryGetValue(body, out var record))
        {
            m_approachingByBody[body] = record = new ApproachingBody(Classify(body));
            m_approaching.Add(record);
        }

        if (record.Geometry.Shape is LandingShape.None or LandingShape.Other)
            record.Geometry = LandingGeometry.Resolve(other, body);
        if (!record.Colliders.Contains(other)) record.Colliders.Add(other);
        if (other.Bounds.Min.Y > m_surfaceHeight) return;
        Forget(record);
        EnterWater(record, other);
    }

    public override void OnTriggerExit(Collider other)
    {
        var body = other != null ? other.Body : null;
        if (body == null || !m_approachingByBody.TryGetValue(body, out var record)) return;
        record.Colliders.Remove(other!);
        if (record.Colliders.Count == 0) Forget(record);
    }

    Faller Classify(Rigidbody body)
    {
        if (body.Owner.TryGet<Ball>(out var ball)) return new Faller(body, FloaterKind.Ball, ball, null);
        if (body.Owner.TryGet<Obstacle>(out var obstacle)) return new Faller(body, FloaterKind.Obstacle, null, obstacle);
        return new Faller(body, body.Owner.Layer == m_brokenPiecesLayer ? FloaterKind.Piece : FloaterKind.Other, null, null);
    }

    void Forget(ApproachingBody record)
    {
        m_approachingByBody.Remove(record.Who.Body);
        m_approaching.Remove(record);
    }

    void WatchApproaching()
    {
        for (int i = m_approaching.Count - 1; i >= 0; i--)
        {
            var record = m_approaching[i];
            float bottom = 0;
            var lowest = record.Who.IsGone || record.Who.Body.IsKinematic ? null : record.LowestCollider(out bottom);
            if (lowest != null && bottom > m_surfaceHeight)
            {
                if (!record.Splashed) m_splashes.SplashEarly(record, lowest, bottom);
                continue;
            }

            Forget(record);
            if (lowest != null) EnterWater(record, lowest);
        }
    }

    void EnterWater(ApproachingBody record, Collider collider)
    {
        var (who, body) = (record.Who, record.Who.Body);
        if (m_tracked.Contains(body)) return;
        var floater = new Floater(who)
        {
            EnteredAt = m_clock,
            NextRippleAt = m_clock + m_bobRippleInterval,
            EntryVelocity = body.Velocity,
            SplashLength = who.Length,
        };
        if (!record.Splashed) m_splashes.SplashOrHold(floater, record.Geometry, collider);
        if (who.Obstacle != null)
        {
            if (!who.Obstacle.EnterWater(floater.EntryVelocity.Length(), m_breakOnImpact, m_explodersDetonate))
            {
                m_splashes.PlayHeld(floater);
                return;
            }

            floater.HalfExtents = Vector3.Max(new Vector3(0.05f), who.ToySize / 2);
        }
        else
        {
            if (who.Ball != null) who.Ball.EnterWater();
            floater.HalfHeight = MathF.Max(who.Ball != null ? 0.4f : 0.1f, collider.Bounds.Extents.Y);
        }

        Slam(body);
        m_tracked.Add(body);
        m_floaters.Add(floater);
        if (floater.SplashPending) m_splashes.UpdateHeld(floater, m_clock - floater.EnteredAt);
    }

    void Slam(Rigidbody body)
    {
        if (m_entrySlam <= 0 && m_entrySlamHorizontal <= 0) return;
        float sideways = 1 - m_entrySlamHorizontal;
        body.Velocity *= new Vector3(sideways, body.Velocity.Y < 0 ? 1 - m_entrySlam : 1, sideways);
    }

    /// <summary>False once the body has sunk.</summary>
    bool Float(Floater floater)
    {
        if (floater.SplashPending) m_splashes.UpdateHeld(floater, m_clock - floater.EnteredAt);
        var (who, body) = (floater.Who, floater.Who.Body);
        var center = body.WorldCenterOfMass;
        float depth = m_surfaceHeight - center.Y, half = floater.HalfHeightNow(), age = m_clock - floater.EnteredAt;
        if (depth >= m_volumeDepth) return false;
        if (who.Ball != null || who.Obstacle != null)
        {
            if (m_maxFloatTime > 0 && age >= m_maxFloatTime) return false;
            if (depth > half && IsBelowScreen(center + half * Vector3.UnitY)) return false;
        }

        if (who.IsMajor) ApplySinkFade(floater, age);
        float submerged = Math.Clamp((depth + half) / (2 * half), 0, 1);
        if (submerged <= 0) return true;

        var velocity = body.Velocity;
        float linear = (who.IsMajor ? 1 : m_pieceDragMultiplier) * LinearDragRate(depth, half);
        float angular = submerged * (who.Kind == FloaterKind.Obstacle ? m_obstacleAngularDrag : m_angularDrag);
        body.Velocity = velocity * (1 - MathF.Min(MaxDragShare, Time.PhysicsStep * linear));
        body.AngularVelocity *= 1 - MathF.Min(MaxDragShare, Time.PhysicsStep * angular);
        if (!who.IsMajor) return true;

        body.AddForce(-Physics.Gravity * submerged * Buoyancy(who.Kind, age), ForceMode.Acceleration);
        if (m_bobRippleInterval > 0 && m_clock >= floater.NextRippleAt && depth < half)
        {
            bool isMoving = velocity.LengthSquared() > 0.25f;
            floater.NextRippleAt = m_clock + m_bobRippleInterval * (isMoving ? 1 : 3);
            Ripple(OnSurface(center), Math.Clamp(2 * half, 0.6f, 2.5f) * (isMoving ? 1 : 0.7f));
        }

        return true;
    }

    /// <summary>The lift of a body that is wholly under water, as a share of its weight.</summary>
    float Buoyancy(FloaterKind kind, float age)
    {
        float soaked = age <= m_floatTime ? 0 : m_waterlogTime > 0 ? MathF.Min((age - m_floatTime) / m_waterlogTime, 1) : 1;
        float lift = float.Lerp(1 / MathF.Max(0.1f, m_floatSubmersion), m_settledBuoyancy, soaked);
        return kind == FloaterKind.Obstacle ? float.Lerp(m_settledBuoyancy, lift, Math.Clamp(m_obstacleBob, 0, 1)) : lift;
    }

    /// <summary>The mean drag over the part of a body that is under water.</summary>
    float LinearDragRate(float depth, float halfHeight)
    {
        float bottom = depth + halfHeight, top = MathF.Max(0, depth - halfHeight), span = bottom - top;
        if (span <= 0) return 0;
        float split = Math.Clamp(m_entryDepth, top, bottom), ramp = MathF.Min(span / MathF.Max(0.01f, m_contactRamp), 1);
        return (m_mainLinearDrag * (bottom - split) + m_entryLinearDrag * (split - top)) / span * ramp;
    }

    void ApplySinkFade(Floater floater, float age)
    {
        if (m_sinkFade.Keys.Length == 0) return;
        float alpha = Math.Clamp(m_sinkFade.Evaluate(age / MathF.Max(0.01f, m_sinkFadeDuration)), 0, 1);
        if (MathF.Abs(alpha - floater.Alpha) < 1 / 255f) return;
        if (floater.Fader == null)
        {
            floater.Fader = new BrokenPieceFader();
            var (ball, obstacle) = (floater.Who.Ball, floater.Who.Obstacle);
            if (ball != null) floater.Fader.Add(ball.BodyRenderer, writeDepth: true);
            else if (obstacle != null && obstacle.RendererRoot != null)
                floater.Fader.AddHierarchy(obstacle.RendererRoot, writeDepth: true);
        }

        floater.Alpha = alpha;
        floater.Fader.SetAlpha(alpha, shadowCutoffAlpha: 0);
    }

    void Sink(int index)
    {
        var who = m_floaters[index].Who;
        RemoveFloater(index);
        if (who.Obstacle != null) who.Obstacle.FallOff();
        else if (who.Ball != null) who.Ball.NotifySunkOffscreen();
    }

    void RemoveFloater(int index)
    {
        m_splashes.PlayHeld(m_floaters[index]);
        m_tracked.Remove(m_floaters[index].Who.Body);
        m_floaters.RemoveAt(index);
    }

    bool IsBelowScreen(Vector3 point)
    {
        var camera = ArenaSpace.Camera;
        return camera != null && camera.WorldToViewport(point) is { Z: > 0 } seen && seen.Y < -m_offscreenMargin;
    }

    /// <inheritdoc cref="WaterSplashes.Splash"/>
    public void Splash(Vector3 at, float strength, WaterSplash? template, bool minor) =>
        m_splashes.Splash(at, strength, template, minor);

    public void Ripple(Vector3 at, float size) => m_splashes.Ripple(at, size);

    /// <inheritdoc cref="WaterSplashes.SfxFor"/>
    public SfxAsset? SplashSfxFor(int length) => m_splashes.SfxFor(length);

    /// <summary>The wake of a hull of that size at the waterline.</summary>
    internal WaterWake.Shape WakeOf(Vector2 size) => new(
        size.Y * m_wakeWidthScale, size.X / 2 * m_wakeBowOffset,
        m_wakeSpread, m_wakeSpreadLength, m_wakeLifetime, m_wakeSpacing, m_wakeTailFeather);

    /// <summary>The splash sound for bodies of at least a given length, in cells.</summary>
    public sealed class SplashSfxTier
    {
        [Authored] public int MinLength { get; set; }

        [Authored] public SfxAsset? Sfx { get; set; }
    }
}
