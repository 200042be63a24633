/*
 * Launch clones the prefab, adds this component to the copy and aims it; OnUpdate then flies the
 * copy along a curve until Land, and destroys it when the linger time is over. The curve's end
 * follows the toy while that exists and afterwards stays at its last known place. A change of
 * LevelController.SessionId destroys the copy at any stage, and a landing callback that hasn't run
 * by then is skipped.
 */
using System.Numerics;
using Core.Gameplay;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;

namespace Core.Boosters;

/// <summary>A sparkle that flies in an arc from the wand to a toy, and stays until its last particle has gone.</summary>
public sealed class FairyDustHitTrail : Component
{
    const float LingerPad = 0.1f;

    FairyDustTrailSettings m_settings = null!;
    Obstacle? m_target;
    Action<Obstacle?>? m_onLand;
    string? m_sid;
    Vector3 m_start;
    Vector3 m_lastTarget;

    /// <summary>Offset of the curve's control point from the midpoint of the straight line.</summary>
    Vector3 m_bow;

    float m_elapsed;
    float m_lingerLeft;

    public bool Landed { get; private set; }

    /// <param name="sid">The attempt that it belongs to.</param>
    /// <param name="onLand">Called once, with null if the toy has been cleared meanwhile.</param>
    public static FairyDustHitTrail? Launch(
        FairyDustTrailSettings settings, Vector3 origin, Obstacle? target, Scene? scene, string? sid, Action<Obstacle?>? onLand)
    {
        // Returning null also means that onLand isn't called, so a caller can't wait for the
        // callback alone.
        if (!settings.Active || target == null) return null;
        var copy = settings.Prefab!.Clone(origin, settings.Prefab.LocalRotation);
        if (scene is { IsLoaded: true }) Scenes.Move(copy, scene);
        var trail = copy.Add<FairyDustHitTrail>();
        (trail.m_settings, trail.m_target, trail.m_onLand, trail.m_sid) = (settings, target, onLand, sid);
        trail.Aim(origin, TargetPoint(target));
        return trail;
    }

    public override void OnUpdate()
    {
        if (m_sid != LevelController.SessionId) Abort();
        else if (!Landed) Fly();
        else if ((m_lingerLeft -= Time.Delta) <= 0) Owner.Destroy();
    }

    public void Abort() => Owner.Destroy();

    static Vector3 TargetPoint(Obstacle toy) => toy.Body != null ? toy.Body.WorldCenterOfMass : toy.Owner.Position;

    void Aim(Vector3 from, Vector3 to)
    {
        (m_start, m_lastTarget) = (from, to);
        // The cross product is level and at right angles to the flight. For a vertical flight it
        // is almost zero and can't be normalised, hence the fixed X axis.
        var side = Vector3.Cross(to - from, Vector3.UnitY);
        side = side.Length() < 0.01f ? Vector3.UnitX : Vector3.Normalize(side);
        m_bow = side * Rng.Shared.Range(-m_settings.ArcSpread, m_settings.ArcSpread)
            + Vector3.UnitY * MathF.Max(m_settings.ArcHeight, 0);
        Face(PointAt(0.01f) - from);
    }

    void Fly()
    {
        if (m_target != null) m_lastTarget = TargetPoint(m_target);
        m_elapsed += Time.Delta;
        // Flight time counts as at least 0.01 seconds, which avoids a division by zero. The share
        // of time, not the curve's value, decides when to land.
        float share = MathF.Min(m_elapsed / MathF.Max(m_settings.FlightSeconds, 0.01f), 1);
        var curve = m_settings.FlightCurve;
        var point = PointAt(curve.Keys.IsEmpty ? share : Math.Clamp(curve.Evaluate(share), 0, 1));
        // The direction is measured from the old position, so this has to come before the move.
        Face(point - Owner.Position);
        Owner.Position = point;
        if (share >= 1) Land();
    }

    /// <summary>
    /// A quadratic Bézier curve. Halfway it lies half of m_bow off the straight line: an ArcHeight
    /// of 2 lifts the middle by 1.
    /// </summary>
    Vector3 PointAt(float t)
    {
        var control = (m_start + m_lastTarget) / 2 + m_bow;
        return Vector3.Lerp(Vector3.Lerp(m_start, control, t), Vector3.Lerp(control, m_lastTarget, t), t);
    }

    void Face(Vector3 direction)
    {
        if (m_settings.OrientAlongPath && direction.Length() > 0.001f)
            Owner.Rotation = Angles.LookRotation(direction, Vector3.UnitY);
    }

    void Land()
    {
        Landed = true;
        Owner.Position = m_lastTarget;
        float longest = 0;
        foreach (var system in Owner.GetAllBelow<ParticleSystem>(includeInactive: true))
        {
            // The loop visits the systems below as well, so each is stopped on its own.
            system.Stop(withChildren: false);
            if (system.Effect != null) longest = MathF.Max(longest, system.Effect.Lifetime.ConstantMax);
        }

        // Particles already in the air get time to fade: a longest lifetime of 0.8 keeps the
        // object for 0.9 seconds.
        m_lingerLeft = longest + LingerPad;
        m_settings.LandFeedback?.Play();
        m_onLand?.Invoke(m_target != null && !m_target.Completed ? m_target : null);
        m_onLand = null;
    }
}
