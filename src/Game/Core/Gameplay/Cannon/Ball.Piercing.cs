using System.Numerics;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>What the rocket does to the toys on its way. It passes through them, so physics reports no contacts.</summary>
public sealed partial class Ball
{
    static readonly Collider[] s_pierce = new Collider[128], s_near = new Collider[512];
    static readonly List<Collider> s_caught = new(16);
    static readonly HashSet<Obstacle> s_thrown = [];

    /// <summary>Each toy is pierced once.</summary>
    HashSet<Obstacle>? m_pierced;

    /// <summary>The rocket is among toys.</summary>
    bool m_pierceInBuild;

    void Sweep(float seconds)
    {
        if (m_piercingCruise.LengthSquared() < 1e-4f) return;
        float radius = m_piercing!.BoreRadius > 0 ? m_piercing.BoreRadius : WorldRadius;
        if (radius <= 0) return;
        var from = m_rb!.Position;
        var to = from + m_piercingCruise * seconds;
        PrepareBouncers(from, to, radius);
        int count = Physics.OverlapCapsule(from, to, radius, s_pierce, m_obstacleMask | m_pinataMask);
        EnterBuild(count > 0);
        for (int i = 0; i < count && !m_exploded; i++) Pierce(s_pierce[i], from);
        Array.Clear(s_pierce, 0, count);
    }

    void EnterBuild(bool isInBuild)
    {
        if (isInBuild == m_pierceInBuild) return;
        m_pierceInBuild = isInBuild;
        if (isInBuild) HoldWorldGravity();
        else ReleaseWorldGravity();
    }

    void Pierce(Collider collider, Vector3 from)
    {
        var body = collider.Body;
        if (body == null) return;
        if (!TryGetObstacle(body, out var obstacle))
        {
            var pinata = collider.Owner.GetAbove<Pinata>(includeInactive: true);
            if (pinata != null && !pinata.Completed) StrikePinata(pinata, collider.ClosestPoint(from));
            return;
        }

        if (obstacle is Bouncer && m_piercing!.RicochetOffBouncers || !(m_pierced ??= []).Add(obstacle)) return;
        var point = collider.ClosestPoint(from);
        var facing = Facing(-m_piercingCruise);
        if (!m_firstImpactPlayed) PlayFirstImpact(point, facing);
        Vfx.SpawnTransient(m_piercing!.HitVfx, point, facing);
        m_obstacleHits++;
        if (obstacle.DetonatesOnPierce)
        {
            ReleaseLevel(obstacle, body);
            if (!obstacle.Completed) obstacle.Explode(StrengthAt(body), -1);
        }
        else
        {
            Catch(obstacle, body, point, facing);
        }

        m_piercingCruise *= m_piercing.Retention;
    }

    void StrikePinata(Pinata pinata, Vector3 point)
    {
        float speed = m_piercingCruise.Length();
        var direction = m_piercingCruise / speed;
        pinata.PierceStrike(this, point, direction, speed, NormalBallMass());
        ExplodeRocket(point, -direction);
    }

    /// <summary>Throws a toy ahead and lets it fall apart from where it was hit.</summary>
    void Catch(Obstacle obstacle, Rigidbody body, Vector3 point, Quaternion facing)
    {
        ReleaseLevel(obstacle, body);
        if (body.IsKinematic) return;
        PushNeighbours(obstacle, body);
        body.WakeUp();
        var settings = m_piercing!;
        bool moves = m_piercingCruise.LengthSquared() > 1e-4f;
        var direction = moves ? Vector3.Normalize(m_piercingCruise) : Vector3.Zero;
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
        obstacle.PierceBreak(StrengthAt(body), hit, -1);
    }

    /// <summary>Toys around the one that was hit are pushed aside, the nearest the most.</summary>
    void PushNeighbours(Obstacle caught, Rigidbody caughtBody)
    {
        var settings = m_piercing!;
        if (!(settings.OutwardForce > 0) || !(settings.OutwardRadius > 0)) return;
        var center = caughtBody.WorldCenterOfMass;
        int count = Physics.OverlapSphere(center, settings.OutwardRadius, s_near, m_obstacleMask);
        if (count > 0) caught.Owner.GetAllBelow(s_caught);
        foreach (var collider in s_near.AsSpan(0, count))
        {
            var body = collider.Body;
            if (body == caughtBody || !TryGetObstacle(body, out var obstacle) || body!.IsKinematic || obstacle.Completed)
                continue;
            if (m_pierced!.Contains(obstacle) || !s_thrown.Add(obstacle)) continue;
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

    /// <summary>Releases the toys that the level holds still until the first hit.</summary>
    static void ReleaseLevel(Obstacle obstacle, Rigidbody body)
    {
        var level = body.IsKinematic ? obstacle.Owner.GetAbove<Level>() : null;
        if (level != null) level.ReleaseSpawnStabilization();
    }

    float StrengthAt(Rigidbody body) => LevelController.ImpactStrength(m_piercingCruise.Length(), body.Position);
}
