/*
 * Hold gathers the toys and may take away their gravity at once. Begin plans a path for each from
 * where it is at that moment, then makes the bodies float. After that OnPhysicsStep sets
 * velocities that chase a point moving up the path, and lets a toy spin once it has risen past its
 * ClearRise. Finish gives back the recorded body settings and materials and destroys the owner.
 * The order matters: Begin lifts only what Hold has gathered, and the settings to restore are
 * recorded in Hold.
 */
using System.Numerics;
using Core.Gameplay;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Input;
using Engine.Loop;
using Engine.Maths;

namespace Core.Boosters;

/// <summary>
/// Holds toys weightless, then floats them up, apart and tumbling. They stay bodies, steered by their velocity.
/// </summary>
public sealed class FairyDustLift : Component
{
    const float PlatformCastRadius = 0.2f, PlatformCastDistance = 50;

    /// <summary>How many times its own rate a spin may change in a second.</summary>
    const float SpinResponse = 4;

    /// <summary>
    /// A lift of 3 is scanned in about 60 steps. MinRadius also covers a toy for which no enabled
    /// solid collider is found.
    /// </summary>
    const float ClearScanStep = 0.05f, MinRadius = 0.25f;

    /// <summary>With less free rise than this, a drift would be a jerk.</summary>
    const float MinDriftSpan = 0.5f;

    readonly List<Entry> m_entries = [];
    FairyDustLiftSettings m_settings = new();
    PhysicsMaterial? m_frictionless;
    float m_liftHeight;

    /// <summary>The share of the wanted height that the screen has room for; drift and spin shrink with it.</summary>
    float m_liftScale;

    float m_time;
    bool m_running;
    readonly Collider[] m_overlap = new Collider[256];
    /// <summary>
    /// Bodies of the whole group, so that toys rising together don't count as obstacles to one
    /// another.
    /// </summary>
    readonly HashSet<Rigidbody?> m_lifted = [];

    /// <summary>Colliders near the path of the toy being planned that aren't lifted themselves.</summary>
    readonly List<(Collider Collider, Bounds Bounds)> m_nearby = [];

    public Vector3 Centroid { get; private set; }

    /// <summary>
    /// Before Begin this is true only if no toy is held; while running it goes by the clock, not by
    /// the height reached.
    /// </summary>
    public bool LiftDone => m_running ? m_time >= m_settings.LiftSeconds : m_entries.Count == 0;

    public void Hold(IEnumerable<Obstacle> items, FairyDustLiftSettings settings)
    {
        m_settings = settings;
        foreach (var item in items)
        {
            if (item == null || item.Body == null) continue;
            // The entry has to be made before gravity is switched off, because it records the
            // settings that Restore writes back.
            m_entries.Add(new Entry(item, item.Body));
            if (!settings.HoldWhenChosen) continue;
            item.Body.UsesGravity = false;
            if (!item.Body.IsSleeping) StopOnPlatform(item.Body);
        }
    }

    public void Begin(Camera? camera)
    {
        // Toys may have gone since Hold, and the planning reads their bodies. The check below
        // stops a second Begin from planning anew from raised positions and adding to Centroid
        // again.
        m_entries.RemoveAll(static entry => entry.Obstacle == null || entry.Body == null);
        if (m_running || m_entries.Count == 0) return;
        PlanWays(camera);
        if (m_settings.Frictionless)
        {
            m_frictionless = DataAsset.Create<PhysicsMaterial>("FairyDust_Frictionless");
            m_frictionless.StaticFriction = m_frictionless.DynamicFriction = m_frictionless.Bounciness = 0;
            // Under Minimum the lower of two values counts, so the zeros above win against a rough
            // neighbour.
            m_frictionless.FrictionRule = m_frictionless.BounceRule = CombineRule.Minimum;
        }

        foreach (var entry in m_entries) entry.Float(m_settings, m_frictionless);
        m_running = true;
    }

    public override void OnPhysicsStep()
    {
        // While a script steps the physics, the clock stands still too, so the lift resumes where
        // it paused.
        if (!m_running || Physics.IsSteppedByScript) return;
        m_time += Time.PhysicsStep;
        float progress = Math.Clamp(m_settings.LiftCurve.Evaluate(Share(m_time, m_settings.LiftSeconds)), 0, 1);
        float fastest = LevelController.Instance != null ? LevelController.Instance.ObstacleImpactMaxAngularSpeed : 10;
        // A TumbleSpeedDeg of 40 is about 0.7 radians a second, well below the fallback limit of
        // 10.
        float spinRate = MathF.Min(m_settings.TumbleSpeedDeg * Angles.ToRadians, fastest);
        foreach (var entry in m_entries)
        {
            if (entry.Body == null || entry.Body.IsKinematic) continue;
            // The rise actually reached, not the planned one: a toy that is held back neither
            // drifts nor spins too early.
            float rise = entry.Body.WorldCenterOfMass.Y - entry.StartCom.Y;
            Steer(entry, progress, rise);
            // Set once and kept, even if the toy sinks again. An infinite ClearRise is not
            // reached, so such a toy doesn't tumble.
            if (entry.TumbleStart < 0 && rise >= entry.ClearRise) entry.TumbleStart = m_time;
            Tumble(entry, spinRate);
        }
    }

    /// <summary>Restores gravity for the remaining toys and destroys itself.</summary>
    public void Finish()
    {
        m_running = false;
        // Restore compares materials with m_frictionless, so it has to run before that is
        // destroyed.
        foreach (var entry in m_entries) entry.Restore(m_frictionless);
        m_entries.Clear();
        if (m_frictionless != null) m_frictionless.Destroy();
        Owner.Destroy();
    }

    /// <summary>
    /// A whole of zero or less counts as complete, so a duration of 0 means at once instead of a
    /// division by zero.
    /// </summary>
    static float Share(float value, float whole) => whole > 0 ? Math.Clamp(value / whole, 0, 1) : 1;

    static Vector3 Limit(Vector3 vector, float length) => vector.Length() > length ? Vector3.Normalize(vector) * length : vector;

    /// <summary>Stops the body relative to its table, which may be moving.</summary>
    static void StopOnPlatform(Rigidbody body)
    {
        // The platform's velocity is taken at the toy's centre, so a turning platform carries it
        // along correctly. Without an animated platform both velocities become zero.
        var center = body.WorldCenterOfMass;
        int mask = Layers.Mask("Ground", "LevelPlatform", "BallPlatform");
        var platform = Physics.SphereCast(center, PlatformCastRadius, -Vector3.UnitY, out var hit, PlatformCastDistance, mask)
            ? hit.Collider.Owner.GetAbove<Platform>()
            : null;
        (body.Velocity, body.AngularVelocity) =
            platform != null && platform.Animated ? (platform.PointVelocity(center), platform.AngularVelocity) : default;
    }

    void Steer(Entry entry, float progress, float rise)
    {
        float freeRise = rise - entry.ClearRise;
        // Drift grows with the free part of the rise: with a height of 3 and a ClearRise of 1, a
        // toy at 2 has half its drift. An infinite ClearRise gives a negative freeRise and thus
        // none.
        float drift = freeRise < 0 ? 0 : entry.DriftAmount * Share(freeRise, m_liftHeight - entry.ClearRise);
        var target = entry.StartCom + Vector3.UnitY * progress * m_liftHeight + entry.DriftDir * drift;
        // With a FollowGain of 8, a target 0.2 away asks for a speed of 1.6; from about 0.44 on, a
        // MaxSpeed of 3.5 caps it.
        entry.Body.Velocity = Limit((target - entry.Body.WorldCenterOfMass) * m_settings.FollowGain, m_settings.MaxSpeed);
    }

    void Tumble(Entry entry, float spinRate)
    {
        bool tumbles = m_settings.TumbleEnabled && entry.TumbleStart >= 0;
        float rate = tumbles ? Share(m_time - entry.TumbleStart, m_settings.TumbleRampSeconds) * spinRate * m_liftScale : 0;
        // The spin approaches its goal in small changes, so a knock from a neighbour isn't
        // cancelled in one step. Until tumbling starts the goal is zero and this brakes the body;
        // the 0.01 keeps the limit above zero at the start of the ramp.
        float change = tumbles ? 0.01f + Time.PhysicsStep * rate * SpinResponse : Time.PhysicsStep * spinRate * SpinResponse;
        entry.Body.AngularVelocity += Limit(entry.TumbleAxis * rate - entry.Body.AngularVelocity, change);
    }

    /// <summary>How high the toys may rise and still be seen, and from where on each has room to drift and tumble.</summary>
    void PlanWays(Camera? camera)
    {
        // This loop must finish before the next one starts: drift needs the complete Centroid, the
        // height needs each Radius, and FindNearby needs the full m_lifted.
        foreach (var entry in m_entries)
        {
            m_lifted.Add(entry.Body);
            entry.StartCom = entry.Body.WorldCenterOfMass;
            entry.Radius = MathF.Max(RotationRadius(entry.Obstacle, entry.StartCom), MinRadius);
            Centroid += entry.StartCom / m_entries.Count;
        }

        m_liftHeight = ResolveLiftHeight(camera);
        // Room for 1.5 of a wanted 3 gives 0.5, which halves drift and spin.
        m_liftScale = Share(m_liftHeight, m_settings.LiftHeight);
        foreach (var entry in m_entries)
        {
            var outwards = (entry.StartCom - Centroid) with { Y = 0 };
            entry.DriftDir = outwards.Length() > 0.01f ? Vector3.Normalize(outwards) : Vector3.Zero;
            // Has to be set before FindNearby, which widens its search by it.
            entry.DriftAmount = m_settings.DriftAmount * m_liftScale;
            if (!m_settings.RequireClearance) continue;
            FindNearby(entry);
            entry.ClearRise = FindClearRise(entry);
            // The span is tested first: with an infinite ClearRise it is negative infinity, and
            // DriftBlocked, which derives a step count from it, isn't called.
            if (m_liftHeight - entry.ClearRise < MinDriftSpan || DriftBlocked(entry)) entry.DriftAmount = 0;
        }
    }

    /// <summary>The distance to the farthest corner.</summary>
    static float RotationRadius(Obstacle obstacle, Vector3 center)
    {
        float radius = 0;
        foreach (var collider in obstacle.Owner.GetAllBelow<Collider>())
        {
            if (!collider.Enabled || collider.IsTrigger) continue;
            for (int i = 0; i < 8; i++)
            {
                // A box yields its own turned corners. Other shapes use the corners of their
                // bounds, which can only make the radius larger.
                var corner = collider is BoxCollider box
                    ? box.Owner.ToWorld(Bounds.Around(box.Center, box.Size).Corner(i))
                    : collider.Bounds.Corner(i);
                radius = MathF.Max(radius, Vector3.Distance(center, corner));
            }
        }

        return radius;
    }

    float ResolveLiftHeight(Camera? camera)
    {
        float low = MathF.Max(m_settings.MinLiftHeight, 0), room = MathF.Max(low, m_settings.LiftHeight);
        if (camera == null || Screen.Height < 1) return room;
        // The highest allowed place in viewport terms: a safe area up to the screen's top and a
        // margin of 0.05 give 0.95.
        float line = (Screen.SafeArea.Y + Screen.SafeArea.Height) / Screen.Height - MathF.Max(m_settings.TopScreenMargin, 0);
        foreach (var entry in m_entries)
        {
            var top = entry.StartCom + Vector3.UnitY * entry.Radius;
            var seen = camera.WorldToViewport(top);
            // Moves the toy's top to that line at the same depth and takes the height gained. The
            // toy with the least room decides for all; those behind the camera are left out.
            if (seen.Z > 0) room = MathF.Min(room, camera.ViewportToWorld(seen with { Y = line }).Y - top.Y);
        }

        // The minimum wins over the screen, so toys may rise past the line.
        return MathF.Max(room, low);
    }

    /// <summary>The lower end of the free stretch that reaches the top.</summary>
    float FindClearRise(Entry entry)
    {
        float clear = float.PositiveInfinity;
        // Scans downwards and stops at the first blocked height: free from 3 down to 1.25 but
        // blocked at 1.2 gives 1.25. A blocked top gives infinity, and the clamp makes sure that
        // height 0 itself is tested.
        for (float height = m_liftHeight; clear > 0; height = MathF.Max(height - ClearScanStep, 0))
        {
            if (IsBlocked(entry, Vector3.UnitY * height)) break;
            clear = height;
        }

        return clear;
    }

    bool DriftBlocked(Entry entry)
    {
        int steps = (int)MathF.Ceiling((m_liftHeight - entry.ClearRise) / ClearScanStep);
        // Starts at 1 because the place at ClearRise, without drift, was already found free. The
        // caller ensures a span of at least MinDriftSpan, so steps isn't zero.
        for (int step = 1; step <= steps; step++)
        {
            float t = (float)step / steps;
            var offset = Vector3.UnitY * float.Lerp(entry.ClearRise, m_liftHeight, t) + entry.DriftDir * entry.DriftAmount * t;
            if (IsBlocked(entry, offset)) return true;
        }

        return false;
    }

    /// <summary>One overlap query for the toy's whole path: one per step and toy would take several frames.</summary>
    void FindNearby(Entry entry)
    {
        var top = entry.StartCom + Vector3.UnitY * m_liftHeight;
        float reach = ClearRadius(entry) + MathF.Abs(entry.DriftAmount);
        int count = Physics.OverlapCapsule(entry.StartCom, top, reach, m_overlap, ~Layers.Mask("Ball", "BrokenPieces"));
        m_nearby.Clear();
        foreach (var collider in m_overlap.AsSpan(0, count))
        {
            // Fixed colliders have no body and therefore stay in as obstacles; the toy's own are
            // left out through its body.
            if (!m_lifted.Contains(collider.Body)) m_nearby.Add((collider, collider.Bounds));
        }
    }

    /// <summary>Something that isn't lifted would touch the toy at that offset from its start.</summary>
    bool IsBlocked(Entry entry, Vector3 offset)
    {
        var (center, radius) = (entry.StartCom + offset, ClearRadius(entry));
        foreach (var (collider, bounds) in m_nearby)
        {
            // A cheap test first: a collider lies within its bounds, so if those are out of reach
            // the exact query can be spared.
            if (Vector3.Distance(center, bounds.ClosestPoint(center)) > radius) continue;
            if (Vector3.Distance(center, collider.ClosestPoint(center)) <= radius) return true;
        }

        return false;
    }

    float ClearRadius(Entry entry) => entry.Radius + MathF.Max(m_settings.ClearanceMargin, 0);

    /// <summary>A lifted toy: its path, and its body's settings before the lift.</summary>
    sealed class Entry(Obstacle obstacle, Rigidbody body)
    {
        /// <summary>
        /// Read when the entry is constructed, so these are the values from before Hold and Float
        /// change them.
        /// </summary>
        readonly (bool Gravity, bool Collides, float Linear, float Angular) m_before =
            (body.UsesGravity, body.Collides, body.LinearDamping, body.AngularDamping);

        readonly List<(Collider Collider, PhysicsMaterial? Material)> m_surfaces = [];

        public Obstacle Obstacle { get; } = obstacle;

        public Rigidbody Body { get; } = body;

        public Vector3 TumbleAxis { get; } = Rng.Shared.OnSphere();

        /// <summary>The centre of mass when the lift began.</summary>
        public Vector3 StartCom { get; set; }

        public Vector3 DriftDir { get; set; }

        public float DriftAmount { get; set; }

        /// <summary>Radius of the sphere that it needs to tumble.</summary>
        public float Radius { get; set; }

        /// <summary>From this rise on nothing is in its way; infinite if something always is.</summary>
        public float ClearRise { get; set; }

        /// <summary>Negative until it has risen far enough.</summary>
        public float TumbleStart { get; set; } = -1;

        public void Float(FairyDustLiftSettings settings, PhysicsMaterial? frictionless)
        {
            foreach (var collider in frictionless != null ? Obstacle.Owner.GetAllBelow<Collider>() : [])
            {
                m_surfaces.Add((collider, collider.Material));
                collider.Material = frictionless;
            }

            (Body.UsesGravity, Body.LinearDamping, Body.AngularDamping) = (false, settings.LinearDamping, settings.AngularDamping);
            if (settings.DisableCollisions) Body.Collides = false;
            // Clears what Hold may have taken over from a moving platform, so the lift starts from
            // rest.
            Body.Velocity = Body.AngularVelocity = Vector3.Zero;
            Body.WakeUp();
        }

        public void Restore(PhysicsMaterial? frictionless)
        {
            foreach (var (collider, material) in m_surfaces)
            {
                // A material that something else has set during the lift is left in place.
                if (collider != null && collider.Material == frictionless) collider.Material = material;
            }

            if (Body == null) return;
            (Body.UsesGravity, Body.Collides, Body.LinearDamping, Body.AngularDamping) = m_before;
            // A body that fell asleep in the air has to wake for the restored gravity to pull it
            // down.
            Body.WakeUp();
        }
    }
}
