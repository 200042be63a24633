using System.Numerics;
using Engine.Dynamics;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// What a rocket does to the toys on its way. It passes through them, so physics reports no contacts, and it searches its path
/// for them itself.
/// </summary>
sealed class PiercingSweep(
    Ball ball, PiercingSettings settings, PiercingBouncers bouncers, WorldGravity gravity)
{
    static readonly Collider[] s_path = new Collider[128], s_near = new Collider[512];
    static readonly List<Collider> s_caught = new(16);
    static readonly HashSet<Obstacle> s_thrown = [];

    readonly int m_obstacleMask = Layers.Mask("Obstacle"), m_pathMask = Layers.Mask("Obstacle", "Pinata");

    /// <summary>Each toy is pierced once.</summary>
    readonly HashSet<Obstacle> m_pierced = [];

    public bool IsAmongToys { get; private set; }

    /// <summary>Goes through the toys on the next segment of the path.</summary>
    /// <param name="cruise">The rocket's velocity, of which each toy takes a share.</param>
    /// <param name="stop">Where a pinata or a wormhole ended the flight.</param>
    /// <returns>False if the flight ended.</returns>
    public bool Step(Vector3 from, Vector3 to, float radius, ref Vector3 cruise, out Vector3 stop)
    {
        stop = default;
        int count = Physics.OverlapCapsule(from, to, radius, s_path, m_pathMask, hitTriggers: true);
        Enter(Array.FindIndex(s_path, 0, count, static collider => !collider.IsTrigger) >= 0);
        bool flies = true;
        for (int i = 0; i < count && flies; i++) flies = Pierce(s_path[i], from, ref cruise, out stop);
        Array.Clear(s_path, 0, count);
        return flies;
    }

    void Enter(bool isAmongToys)
    {
        if (isAmongToys == IsAmongToys) return;
        IsAmongToys = isAmongToys;
        if (isAmongToys) gravity.Hold(settings.GravityMultiplier);
        else gravity.Release();
    }

    bool Pierce(Collider collider, Vector3 from, ref Vector3 cruise, out Vector3 point)
    {
        if (collider.IsTrigger) return !IsSwallowed(collider, cruise.Length(), out point);
        point = default;
        var body = collider.Body;
        if (body == null) return true;
        var obstacle = body.Get<Obstacle>();
        if (obstacle == null)
        {
            var pinata = collider.Owner.GetAbove<Pinata>(includeInactive: true);
            if (pinata == null || pinata.Completed) return true;
            point = collider.ClosestPoint(from);
            float speed = cruise.Length();
            pinata.PierceStrike(ball, point, cruise / speed, speed, bouncers.NormalBallMass);
            return false;
        }

        if (obstacle is Bouncer && settings.RicochetOffBouncers || !m_pierced.Add(obstacle)) return true;
        point = collider.ClosestPoint(from);
        var facing = Angles.LookRotation(-cruise, Vector3.UnitY);
        ball.NotifyPierced(point, facing);
        Vfx.SpawnTransient(settings.HitVfx, point, facing);
        Level.ReleaseToysAround(obstacle.Owner);
        if (!obstacle.DetonatesOnPierce) Catch(obstacle, body, point, facing, cruise);
        else if (!obstacle.Completed) obstacle.Explode(StrengthAt(body, cruise), -1);
        cruise *= settings.Retention;
        return true;
    }

    /// <summary>A wormhole takes a rocket in like any ball. Other triggers don't matter.</summary>
    static bool IsSwallowed(Collider trigger, float speed, out Vector3 point)
    {
        point = trigger.Owner.Position;
        if (!trigger.Owner.TryGet(out Wormhole? wormhole) || !wormhole.IsOpen) return false;
        wormhole.Close(speed);
        return true;
    }

    /// <summary>Throws a toy ahead and lets it fall apart from where it was hit.</summary>
    void Catch(Obstacle obstacle, Rigidbody body, Vector3 point, Quaternion facing, Vector3 cruise)
    {
        if (body.IsKinematic) return;
        PushNeighbours(obstacle, body);
        body.WakeUp();
        bool moves = cruise.LengthSquared() > 1e-4f;
        var direction = moves ? Vector3.Normalize(cruise) : Vector3.Zero;
        if (settings.Push > 0 && moves) body.Velocity = direction * settings.Push;
        var kick = settings.DebrisKick && settings.DebrisKickForce > 0 ? direction * settings.DebrisKickForce : Vector3.Zero;
        var hit = new PierceHit
        {
            Point = point,
            ImpactVfx = settings.ImpactVfx,
            ImpactFacing = facing,
            StepDelay = settings.ImpactStepDelay,
            MaxRippleDuration = settings.MaxRippleDuration,
            RippleEase = settings.RippleEase,
            DebrisImpulse = kick,
            DebrisFadeDelay = settings.OverrideDebrisFade ? settings.DebrisFadeDelay : -1,
            DebrisFadeDuration = settings.OverrideDebrisFade ? settings.DebrisFadeDuration : -1,
            DebrisScale = settings.DebrisScale,
            DebrisMultiplier = settings.DebrisMultiplier,
            DebrisSpread = settings.DebrisSpread,
            DebrisSpreadAngle = settings.DebrisKickSpread,
            DebrisRotation = settings.DebrisRotation,
        };
        obstacle.PierceBreak(StrengthAt(body, cruise), hit, -1);
    }

    /// <summary>Toys around the one that was hit are pushed aside, the nearest the most.</summary>
    void PushNeighbours(Obstacle caught, Rigidbody caughtBody)
    {
        if (!(settings.OutwardForce > 0) || !(settings.OutwardRadius > 0)) return;
        var center = caughtBody.WorldCenterOfMass;
        int count = Physics.OverlapSphere(center, settings.OutwardRadius, s_near, m_obstacleMask);
        if (count > 0) caught.Owner.GetAllBelow(s_caught);
        foreach (var collider in s_near.AsSpan(0, count))
        {
            var body = collider.Body;
            var obstacle = body != null ? body.Get<Obstacle>() : null;
            if (body == caughtBody || obstacle == null || body!.IsKinematic || obstacle.Completed) continue;
            if (m_pierced.Contains(obstacle) || !s_thrown.Add(obstacle)) continue;
            var away = AwayFrom(center, body.WorldCenterOfMass, out float distance);
            body.AddForce(
                away * (settings.OutwardForce * Math.Clamp(1 - distance / settings.OutwardRadius, 0, 1)), ForceMode.Impulse);
        }

        s_thrown.Clear();
        s_caught.Clear();
        Array.Clear(s_near, 0, count);
    }

    /// <summary>The direction from the caught toy's surface to a point; none if the two can't be told apart.</summary>
    static Vector3 AwayFrom(Vector3 center, Vector3 target, out float distance)
    {
        var nearest = center;
        float least = float.PositiveInfinity;
        foreach (var collider in s_caught)
        {
            if (!collider.Enabled || collider.IsTrigger) continue;
            var point = collider.ClosestPoint(target);
            if (Vector3.DistanceSquared(point, target) >= least) continue;
            least = Vector3.DistanceSquared(point, target);
            nearest = point;
        }

        var way = target - nearest;
        if (way.Length() < 0.001f) way = target - center;
        distance = way.Length();
        return distance < 0.001f ? Vector3.Zero : way / distance;
    }

    static float StrengthAt(Rigidbody body, Vector3 cruise) => LevelInPlay.ImpactStrength(cruise.Length(), body.Position);
}
