/*
 * Takes toys through a lift in three calls: Hold collects them, Begin plans their ways and makes
 * them float, Finish gives their settings back and destroys the owner. In between, OnPhysicsStep
 * advances one shared clock and steers each body by velocity towards a target that moves along its
 * planned way. Bodies can vanish at any stage, so each stage checks for them again.
 */
using System.Numerics;
using Core.Gameplay;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;
using Engine.Physics;

namespace Core.Boosters;

/// <summary>
/// Holds toys weightless, then floats them up, apart and tumbling. They stay bodies, steered by their velocity.
/// </summary>
public sealed partial class FairyDustLift : Component
{
    const float PlatformCastRadius = 0.2f, PlatformCastDistance = 50;

    /// <summary>How many times its own rate a spin may change in a second.</summary>
    const float SpinResponse = 4;

    readonly List<Entry> m_entries = [];

    FairyDustLiftSettings m_settings = new();
    PhysicsMaterial? m_frictionless;
    float m_liftHeight;

    /// <summary>The share of the wanted height that the screen has room for; drift and spin shrink with it.</summary>
    float m_liftScale;

    float m_time;
    bool m_running;

    public Vector3 Centroid { get; private set; }

    /// <summary>
    /// Goes by time, not by whether the toys have arrived. Toys that are held but not begun count
    /// as not done; without entries there is nothing to wait for.
    /// </summary>
    public bool LiftDone => m_running ? m_time >= m_settings.LiftSeconds : m_entries.Count == 0;

    public void Hold(IEnumerable<Obstacle> items, FairyDustLiftSettings settings)
    {
        m_settings = settings;
        foreach (var item in items)
        {
            if (item == null || item.Body == null) continue;
            // The entry must be created before gravity is switched off, because its constructor
            // records the settings that Restore writes back.
            m_entries.Add(new Entry(item, item.Body));
            if (!settings.HoldWhenChosen) continue;
            item.Body.UsesGravity = false;
            if (!item.Body.IsSleeping) StopOnPlatform(item.Body);
        }
    }

    public void Begin(Camera? camera)
    {
        // Toys may have been destroyed since Hold. PlanWays reads their bodies unchecked and
        // divides by their number, so they have to go first.
        m_entries.RemoveAll(static entry => entry.Obstacle == null || entry.Body == null);
        if (m_running || m_entries.Count == 0) return;
        PlanWays(camera);
        if (m_settings.Frictionless)
        {
            m_frictionless = DataAsset.Create<PhysicsMaterial>("FairyDust_Frictionless");
            m_frictionless.StaticFriction = m_frictionless.DynamicFriction = m_frictionless.Bounciness = 0;
            // The minimum of zero and the other surface's value is zero, where an average would
            // leave half of it.
            m_frictionless.FrictionRule = m_frictionless.BounceRule = CombineRule.Minimum;
        }

        foreach (var entry in m_entries) entry.Float(m_settings, m_frictionless);
        m_running = true;
    }

    public override void OnPhysicsStep()
    {
        // Steps run by script neither steer the toys nor count towards the lift's time.
        if (!m_running || Physics.IsSteppedByScript) return;
        m_time += Time.PhysicsStep;
        // Clamped so that a curve that overshoots can't carry toys beyond the height that was
        // checked for room.
        float progress = Math.Clamp(m_settings.LiftCurve.Evaluate(Share(m_time, m_settings.LiftSeconds)), 0, 1);
        float fastest = LevelController.Instance != null ? LevelController.Instance.ObstacleImpactMaxAngularSpeed : 10;
        float spinRate = MathF.Min(m_settings.TumbleSpeedDeg * Angles.ToRadians, fastest);
        foreach (var entry in m_entries)
        {
            if (entry.Body == null || entry.Body.IsKinematic) continue;
            float rise = entry.Body.WorldCenterOfMass.Y - entry.StartCom.Y;
            Steer(entry, progress, rise);
            // Uses the rise actually reached, so a toy that lags behind starts later, and one with
            // an infinite clear rise doesn't tumble.
            if (entry.TumbleStart < 0 && rise >= entry.ClearRise) entry.TumbleStart = m_time;
            Tumble(entry, spinRate);
        }
    }

    /// <summary>Restores gravity for the remaining toys and destroys itself.</summary>
    public void Finish()
    {
        m_running = false;
        // Must come before the material is destroyed: Restore compares each collider's material
        // with it, to leave alone those that were changed meanwhile.
        foreach (var entry in m_entries) entry.Restore(m_frictionless);
        m_entries.Clear();
        if (m_frictionless != null) m_frictionless.Destroy();
        Owner.Destroy();
    }

    /// <summary>
    /// A whole of zero counts as complete, so a duration of 0 is over at once and nothing is
    /// divided by zero.
    /// </summary>
    static float Share(float value, float whole) => whole > 0 ? Math.Clamp(value / whole, 0, 1) : 1;

    static Vector3 Limit(Vector3 vector, float length) => vector.Length() > length ? Vector3.Normalize(vector) * length : vector;

    /// <summary>Stops the body relative to its table, which may be moving.</summary>
    static void StopOnPlatform(Rigidbody body)
    {
        var center = body.WorldCenterOfMass;
        int mask = Layers.Mask("Ground", "LevelPlatform", "BallPlatform");
        // On an animated platform the body takes the platform's velocity at its own centre,
        // turning included; otherwise it stops dead.
        var platform = Physics.SphereCast(center, PlatformCastRadius, -Vector3.UnitY, out var hit, PlatformCastDistance, mask)
            ? hit.Collider.Owner.GetAbove<Platform>()
            : null;
        (body.Velocity, body.AngularVelocity) =
            platform != null && platform.Animated ? (platform.PointVelocity(center), platform.AngularVelocity) : default;
    }

    void Steer(Entry entry, float progress, float rise)
    {
        float freeRise = rise - entry.ClearRise;
        // With a lift height of 2 and a clear rise of 0.5, a toy that has risen 1.25 gets 0.75 /
        // 1.5, half its drift. An infinite clear rise makes freeRise negative, so Share isn't
        // reached.
        float drift = freeRise < 0 ? 0 : entry.DriftAmount * Share(freeRise, m_liftHeight - entry.ClearRise);
        var target = entry.StartCom + Vector3.UnitY * progress * m_liftHeight + entry.DriftDir * drift;
        // The farther behind, the faster: 0.2 away with a gain of 5 gives a speed of 1, up to
        // MaxSpeed.
        entry.Body.Velocity = Limit((target - entry.Body.WorldCenterOfMass) * m_settings.FollowGain, m_settings.MaxSpeed);
    }

    void Tumble(Entry entry, float spinRate)
    {
        bool tumbles = m_settings.TumbleEnabled && entry.TumbleStart >= 0;
        float rate = tumbles ? Share(m_time - entry.TumbleStart, m_settings.TumbleRampSeconds) * spinRate * m_liftScale : 0;
        // While tumbling, the allowed change grows with the ramped rate; the 0.01 lets it start
        // when that is still 0. Before that the target is no spin, and a spin at the full rate is
        // braked within a quarter of a second.
        float change = tumbles ? 0.01f + Time.PhysicsStep * rate * SpinResponse : Time.PhysicsStep * spinRate * SpinResponse;
        entry.Body.AngularVelocity += Limit(entry.TumbleAxis * rate - entry.Body.AngularVelocity, change);
    }
}
