using System.Numerics;
using Core.Boosters;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>
/// The piercing rocket holds its line: it flies where it was sent, first above its target and then bending towards it, and
/// goes through toys. When something stops it, it becomes an ordinary body that falls.
/// </summary>
public sealed partial class Ball
{
    const float LandingLookahead = 10, LandingTraceStep = 0.05f, LandingGrace = 0.25f;

    /// <summary>How far to look for water and ground without a camera.</summary>
    const float DefaultRange = 1000;

    /// <summary>The lift ends within this share of the distance to a near target.</summary>
    const float LiftReach = 0.75f;

    [Authored] SceneObject? m_exhaust;

    PiercingSettings? m_piercing;

    /// <summary>The velocity that the rocket holds.</summary>
    Vector3 m_piercingCruise;

    bool m_holdingLine;
    bool m_exploded;
    Vector3 m_straightTarget;
    bool m_hasStraightTarget;

    bool m_lifting;
    Vector3 m_liftDir;
    double m_liftStart;

    /// <summary>Shortens the lift for near targets.</summary>
    float m_liftScale = 1;

    /// <summary>Makes the ball a rocket, before its launch.</summary>
    public void ConfigurePiercing(PiercingSettings settings) => m_piercing = settings;

    /// <summary>What the player tapped.</summary>
    public void SetStraightTarget(Vector3 target) => (m_straightTarget, m_hasStraightTarget) = (target, true);

    /// <summary>A direction raised by an angle.</summary>
    public static Vector3 LiftLine(Vector3 direction, float degrees)
    {
        var axis = Vector3.Cross(Vector3.UnitY, direction);
        if (degrees <= 0 || axis.LengthSquared() < 1e-6f) return direction;
        return Vector3.Transform(direction, Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis), -degrees * Angles.ToRadians));
    }

    /// <summary>Whether the rocket will hit ground or water and explode there, and in how many seconds.</summary>
    public bool RocketLandsAhead(out float eta)
    {
        eta = 0;
        if (m_piercing == null || m_exploded || m_rb == null) return false;
        int mask = m_piercing.ExplodeOn & Physics.TouchedLayers(Owner.Layer) & ~m_rb.ExcludedLayers;
        if (mask == 0) return false;
        var camera = LevelController.Instance != null ? LevelController.Instance.GameplayCamera : null;
        var (origin, range) = camera != null ? (camera.Owner.Position, camera.FarClip) : (m_rb.Position, DefaultRange);
        var gravity = m_piercing.StraightFlight ? Vector3.Zero : TrueGravity;
        var place = m_rb.Position;
        var velocity = m_holdingLine ? m_piercingCruise : m_rb.Velocity;
        for (float time = 0; time < LandingLookahead; time += LandingTraceStep)
        {
            var next = place + velocity * LandingTraceStep + gravity * (LandingTraceStep * LandingTraceStep / 2);
            if (MeetsLanding(place, next, mask, out float share))
            {
                eta = time + share * LandingTraceStep;
                return true;
            }

            if (Vector3.Distance(next, origin) > range) return false;
            velocity += gravity * LandingTraceStep;
            place = next;
        }

        return false;
    }

    /// <param name="from">The start of a short segment of the path.</param>
    /// <param name="to">Its end.</param>
    /// <param name="mask">What to land on, besides water.</param>
    /// <param name="share">The fraction of the segment before the landing.</param>
    static bool MeetsLanding(Vector3 from, Vector3 to, int mask, out float share)
    {
        share = 1;
        var way = to - from;
        float length = way.Length();

        bool meets = false;

        // A little further than the segment is long, since a ray that starts on a surface doesn't hit it.
        if (length > 1e-4f && Physics.Raycast(from, way / length, out var hit, length + 0.01f, mask))
            (meets, share) = (true, MathF.Min(hit.Distance / length, 1));
        var water = WaterSurface.Instance;
        if (water == null || !water.CrossesSurface(from, to, out float crossing) || meets && crossing >= share)
            return meets;
        share = crossing;
        return true;
    }

    void BeginLine(Vector3 velocity)
    {
        if (m_rb == null) return;
        m_piercingCruise = velocity;
        m_holdingLine = true;
        if (m_piercing!.StraightFlight)
        {
            if (m_piercing.LaunchLift > 0 && m_hasStraightTarget) BeginLift(velocity.Length());
            m_rb.UsesGravity = false;
        }

        FaceCruise();
        m_rb.ExcludedLayers |= m_obstacleMask | m_debrisMask | m_pinataMask;
        m_ownMass = m_rb.Mass;
        m_ownMaterial = m_sphere != null ? m_sphere.Material : null;
    }

    void BeginLift(float speed)
    {
        m_liftDir = LiftLine(m_piercingCruise / speed, m_piercing!.LaunchLift);
        m_piercingCruise = m_rb!.Velocity = m_liftDir * speed;
        m_lifting = true;
        m_liftStart = Time.Now;
        float way = speed * (m_piercing.LiftHold + m_piercing.LiftBlend);
        float reach = LiftReach * Vector3.Distance(m_rb.Position, m_straightTarget);
        m_liftScale = way > 0 && way > reach ? reach / way : 1;
    }

    void StepLine()
    {
        if (m_piercing == null || m_rb == null) return;
        if (m_metBouncer != null)
        {
            // The engine bounces the rocket, under a gravity that isn't the rocket's own.
            if (m_holdingGravity && !m_piercing.StraightFlight)
                m_rb.Velocity += Time.PhysicsStep * (s_trueGravity - Physics.Gravity);
            m_piercingCruise = m_rb.Velocity;
        }
        else if (m_lifting) BendToTarget();
        else if (!m_piercing.StraightFlight) m_piercingCruise += Time.PhysicsStep * TrueGravity;

        Sweep(Time.PhysicsStep);
        if (m_exploded) return;
        m_rb.Velocity = m_piercingCruise;
        FaceCruise();
    }

    void BendToTarget()
    {
        var way = m_straightTarget - m_rb!.Position;
        if (way.LengthSquared() < 1e-4f)
        {
            m_lifting = false;
            return;
        }

        float time = (float)(Time.Now - m_liftStart) - m_piercing!.LiftHold * m_liftScale;
        if (time < 0) return;
        float blend = m_piercing.LiftBlend * m_liftScale;
        float share = blend > 0 ? Math.Clamp(time / blend, 0, 1) : 1;
        m_piercingCruise = Turn(m_liftDir, Vector3.Normalize(way), share) * m_piercingCruise.Length();
        if (share >= 1) m_lifting = false;
    }

    /// <summary>Interpolates between two directions at constant angular speed.</summary>
    static Vector3 Turn(Vector3 from, Vector3 to, float share)
    {
        var axis = Vector3.Cross(from, to);
        if (axis.LengthSquared() < 1e-8f) return share < 1 ? from : to;
        float angle = MathF.Atan2(axis.Length(), Vector3.Dot(from, to));
        return Vector3.Transform(from, Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis), angle * share));
    }

    void FaceCruise()
    {
        if (m_piercing == null || m_rb == null || m_piercingCruise.LengthSquared() < 1e-4f) return;
        m_rb.AngularVelocity = Vector3.Zero;
        m_rb.Rotation = Facing(m_piercingCruise);
    }

    void ExplodeRocket(Vector3 point, Vector3 normal)
    {
        if (m_exploded) return;
        m_exploded = true;
        if (normal.LengthSquared() < 1e-4f) normal = Vector3.UnitY;
        Vfx.SpawnTransientFull(m_piercing!.ExplosionVfx, point, Facing(normal));
        if (!m_firstImpactPlayed) PlayFirstImpactFeedback();
        EndLine();
        Owner.SetActive(false);
        Owner.Destroy();
    }

    void HandRocketToWater(PiercingSettings piercing)
    {
        EndLine();
        if (m_rb == null) return;
        m_rb.UsesGravity = true;
        float speed = m_rb.Velocity.Length();
        if (piercing.WaterEntrySpeed > 0 && speed > piercing.WaterEntrySpeed) m_rb.Velocity *= piercing.WaterEntrySpeed / speed;
    }

    void EndLine()
    {
        m_lifting = m_holdingLine = false;
        EndBouncerContacts();
        ReleaseWorldGravity();
        ReleaseExhaust();
    }

    /// <summary>Detaches the smoke, which fades by itself.</summary>
    void ReleaseExhaust()
    {
        if (m_exhaust == null) return;
        m_exhaust.SetParent(null);
        var smoke = m_exhaust.GetBelow<ParticleSystem>(includeInactive: true);
        if (smoke != null) smoke.Stop();
        m_exhaust.Destroy(1);
        m_exhaust = null;
    }
}
