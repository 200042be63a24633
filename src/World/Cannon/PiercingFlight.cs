using System.Numerics;
using Engine.Dynamics;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// Makes a ball the piercing rocket. It holds its line: it flies where it was sent, first above its target and then bending
/// towards it, and goes through toys. When something stops it, it becomes an ordinary body that falls.
/// </summary>
sealed class PiercingFlight(Ball ball, PiercingSettings settings)
{
    const float LandingLookahead = 10, LandingTraceStep = 0.05f;

    /// <summary>How far to look for water and ground without a camera.</summary>
    const float DefaultRange = 1000;

    /// <summary>The lift ends within this share of the distance to a near target.</summary>
    const float LiftReach = 0.75f;

    readonly WorldGravity m_gravity = new();

    // Both exist from the launch on.
    PiercingBouncers? m_bouncers;
    PiercingSweep? m_sweep;

    /// <summary>The velocity that the rocket holds.</summary>
    Vector3 m_cruise;

    bool m_lifting;
    Vector3 m_liftDirection;
    double m_liftStart;

    /// <summary>Shortens the lift for near targets.</summary>
    float m_liftScale = 1;

    public PiercingSettings Settings => settings;

    /// <summary>What the player tapped.</summary>
    public Vector3? Target { get; set; }

    public bool HoldsLine { get; private set; }

    public bool HasExploded { get; private set; }

    public void Begin(Rigidbody body, SphereCollider? sphere, Vector3 velocity)
    {
        m_cruise = velocity;
        HoldsLine = true;
        if (settings.StraightFlight)
        {
            if (settings.LaunchLift > 0 && Target is { } target) BeginLift(body, target);
            body.UsesGravity = false;
        }

        FaceCruise(body);
        body.ExcludedLayers |= Layers.Mask("Obstacle", "BrokenPieces", "Pinata");
        m_bouncers = new PiercingBouncers(body, sphere, settings);
        m_sweep = new PiercingSweep(ball, settings, m_bouncers, m_gravity);
    }

    void BeginLift(Rigidbody body, Vector3 target)
    {
        float speed = m_cruise.Length();
        m_liftDirection = Ball.LiftLine(m_cruise / speed, settings.LaunchLift);
        m_cruise = body.Velocity = m_liftDirection * speed;
        m_lifting = true;
        m_liftStart = Time.Now;
        float way = speed * (settings.LiftHold + settings.LiftBlend);
        float reach = LiftReach * Vector3.Distance(body.Position, target);
        m_liftScale = way > 0 && way > reach ? reach / way : 1;
    }

    /// <summary>Each physics step, as long as the rocket holds its line.</summary>
    public void Step(Rigidbody body)
    {
        if (m_bouncers!.IsBouncing)
        {
            // The engine bounces the rocket, under a gravity that isn't the rocket's own.
            if (m_gravity.IsHeld && !settings.StraightFlight)
                body.Velocity += Time.PhysicsStep * (m_gravity.True - Physics.Gravity);
            m_cruise = body.Velocity;
        }
        else if (m_lifting) BendToTarget(body.Position);
        else if (!settings.StraightFlight) m_cruise += Time.PhysicsStep * m_gravity.True;

        Sweep(body.Position, Time.PhysicsStep);
        if (HasExploded) return;
        body.Velocity = m_cruise;
        FaceCruise(body);
    }

    void BendToTarget(Vector3 from)
    {
        var way = Target!.Value - from;
        if (way.LengthSquared() < 1e-4f)
        {
            m_lifting = false;
            return;
        }

        float time = (float)(Time.Now - m_liftStart) - settings.LiftHold * m_liftScale;
        if (time < 0) return;
        float blend = settings.LiftBlend * m_liftScale;
        float share = blend > 0 ? Math.Clamp(time / blend, 0, 1) : 1;
        m_cruise = Turn(m_liftDirection, Vector3.Normalize(way), share) * m_cruise.Length();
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

    void FaceCruise(Rigidbody body)
    {
        if (m_cruise.LengthSquared() < 1e-4f) return;
        body.AngularVelocity = Vector3.Zero;
        body.Rotation = Angles.LookRotation(m_cruise, Vector3.UnitY);
    }

    void Sweep(Vector3 from, float seconds)
    {
        if (m_cruise.LengthSquared() < 1e-4f) return;
        float radius = settings.BoreRadius > 0 ? settings.BoreRadius : ball.WorldRadius;
        if (radius <= 0) return;
        var to = from + m_cruise * seconds;
        m_bouncers!.Prepare(from, to, radius, ball.WorldRadius);
        bool flies = m_sweep!.Step(from, to, radius, ref m_cruise, out var stop);
        if (!flies) Explode(stop, -m_cruise / m_cruise.Length());
    }

    /// <summary>The rocket touched a bouncer, which may throw it back.</summary>
    public void Meet(Bouncer bouncer)
    {
        if (HoldsLine) m_bouncers!.Meet(bouncer);
    }

    /// <summary>Whatever is no toy stops a rocket, unless it is among toys: from then on it falls.</summary>
    public void HitScenery(Rigidbody? body)
    {
        if (!HoldsLine || m_sweep!.IsAmongToys) return;
        HoldsLine = false;
        m_bouncers!.End();
        if (body != null) body.UsesGravity = true;
    }

    public bool ExplodesOn(int layer) => settings.ExplosionVfx != null && settings.ExplodeOn.Contains(layer);

    public void Explode(Vector3 point, Vector3 normal)
    {
        if (HasExploded) return;
        HasExploded = true;
        if (normal.LengthSquared() < 1e-4f) normal = Vector3.UnitY;
        Vfx.SpawnTransientFull(settings.ExplosionVfx, point, Angles.LookRotation(normal, Vector3.UnitY));
        ball.NotifyExploded();
        End();
        ball.Owner.SetActive(false);
        ball.Owner.Destroy();
    }

    /// <summary>The water takes over: the rocket sinks like any ball.</summary>
    public void EnterWater(Rigidbody? body)
    {
        End();
        if (body == null) return;
        body.UsesGravity = true;
        float speed = body.Velocity.Length();
        if (settings.WaterEntrySpeed > 0 && speed > settings.WaterEntrySpeed) body.Velocity *= settings.WaterEntrySpeed / speed;
    }

    public void ReleaseGravity() => m_gravity.Release();

    void End()
    {
        m_lifting = HoldsLine = false;
        m_bouncers?.End();
        ReleaseGravity();
        ball.ReleaseExhaust();
    }

    /// <summary>Whether the rocket will hit ground or water and explode there, and in how many seconds.</summary>
    public bool LandsAhead(Rigidbody body, out float eta)
    {
        eta = 0;
        if (HasExploded) return false;
        int mask = settings.ExplodeOn & Physics.TouchedLayers(ball.Owner.Layer) & ~body.ExcludedLayers;
        if (mask == 0) return false;
        var camera = LevelInPlay.Current != null ? LevelInPlay.Current.GameplayCamera : null;
        var (origin, range) = camera != null ? (camera.Owner.Position, camera.FarClip) : (body.Position, DefaultRange);
        var gravity = HoldsLine && settings.StraightFlight ? Vector3.Zero : m_gravity.True;
        var place = body.Position;
        var velocity = HoldsLine ? m_cruise : body.Velocity;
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
}
