using System.Numerics;
using Core.Gameplay;
using Engine.Animation;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Loop;
using Engine.Maths;

namespace Core.Boosters;

/// <summary>A bomb of the barrage: flies, sticks to the first thing on its way, burns its fuse and blasts.</summary>
public sealed class BarrageBomb : Component
{
    static readonly List<BarrageBomb> s_active = new(8);

    /// <summary>Large enough for every toy of the largest level, and their pieces.</summary>
    static readonly Collider[] s_overlap = new Collider[1024];

    static readonly HashSet<Rigidbody> s_hit = [];

    /// <summary>Plays while the fuse burns.</summary>
    [Authored] ClipPlayer? m_fuseShow;

    Rigidbody? m_rb;
    BarrageBombSettings m_settings = new();
    State m_state;
    string? m_sid;

    /// <summary>Where it was at the last physics step.</summary>
    Vector3 m_prev;

    float m_flightElapsed;
    int m_hitMask;
    SceneObject? m_host;
    Obstacle? m_hostObstacle;
    Vector3 m_localPos;
    Quaternion m_localRot;

    enum State { Idle, Flying, Stuck, Done }

    /// <summary>One flies, or its fuse burns.</summary>
    public static bool AnyLeft => s_active.Count > 0;

    public bool Airborne => m_state == State.Flying;

    public static void ClearAll()
    {
        for (int i = s_active.Count - 1; i >= 0; i--)
        {
            if (s_active[i] != null) s_active[i].Owner.Destroy();
        }

        s_active.Clear();
    }

    public override void OnCreate()
    {
        m_rb = Get<Rigidbody>();
        m_hitMask = Layers.Mask("Obstacle", "LevelPlatform", "BallPlatform", "Ground");
    }

    public override void OnEnable() => s_active.Add(this);

    public override void OnDisable() => s_active.Remove(this);

    /// <param name="speed">Horizontal speed. Without a cannon to compute the arc, the bomb flies straight up.</param>
    /// <param name="sid">The attempt that it belongs to.</param>
    public void Launch(BallController? cannon, Vector3 target, float speed, string? sid, BarrageBombSettings settings)
    {
        if (m_state != State.Idle || m_rb == null) return;
        (m_settings, m_sid, m_state, m_prev) = (settings, sid, State.Flying, Owner.Position);
        if (Owner.TryGet<SphereCollider>(out var sphere)) sphere.Enabled = false;
        (m_rb.IsKinematic, m_rb.UsesGravity) = (false, true);
        var velocity = cannon != null ? cannon.ComputeLaunchVelocity(m_prev, target, speed) : Vector3.UnitY * speed;
        m_rb.AddForce(velocity, ForceMode.VelocityChange);
    }

    /// <summary>Sweeps the whole way since the last step, so that no throw is too fast for a thin toy.</summary>
    public override void OnPhysicsStep()
    {
        if (!Airborne || m_rb == null) return;
        if (m_sid != LevelController.SessionId || m_flightElapsed > m_settings.MaxFlightSeconds)
        {
            Owner.Destroy();
            return;
        }

        var way = m_rb.Position - m_prev;
        float length = way.Length();
        if (length > 0.0001f && Physics.SphereCast(m_prev, m_settings.CastRadius, way / length, out var hit, length, m_hitMask))
            Stick(hit.Point, hit.Normal.LengthSquared() > 1e-6f ? hit.Normal : -way / length, hit.Collider);
        m_prev += way;
        m_flightElapsed += Time.PhysicsStep;
    }

    public override void OnLateUpdate()
    {
        if (m_state != State.Stuck || m_host == null || m_hostObstacle != null && m_hostObstacle.Completed) return;
        Owner.SetPlace(m_host.ToWorld(m_localPos), m_host.Rotation * m_localRot);
    }

    public void Stick(Vector3 point, Vector3 normal, Collider host)
    {
        m_state = State.Stuck;
        float speed = StopBody();
        Owner.SetPlace(point + normal * m_settings.SurfaceOffset, Angles.LookRotation(-normal, Vector3.UnitY));
        if (Owner.GetBelow<TrailRenderer>() is var trail && trail != null) trail.Emitting = false;
        if (m_fuseShow != null) m_fuseShow.Enabled = true;
        Vfx.SpawnTransient(m_settings.ImpactVfx, point, Angles.LookRotation(normal, Vector3.UnitY));
        m_settings.ImpactFeedback?.Play(LevelController.ImpactStrength(speed, point));
        (m_host, m_hostObstacle) = (host.Owner, host.Owner.GetAbove<Obstacle>());
        m_localPos = m_host.ToLocal(Owner.Position);
        m_localRot = Quaternion.Inverse(m_host.Rotation) * Owner.Rotation;
        FuseAsync().Forget();
    }

    /// <returns>The speed that it had.</returns>
    float StopBody()
    {
        if (m_rb == null) return 0;
        float speed = m_rb.Velocity.Length();
        m_rb.Velocity = m_rb.AngularVelocity = Vector3.Zero;
        (m_rb.IsKinematic, m_rb.UsesGravity, m_rb.IsInterpolated) = (true, false, false);
        return speed;
    }

    async Promise FuseAsync()
    {
        m_settings.FuseFeedback?.Play();
        await Promise.Wait(m_settings.FuseSeconds);
        if (IsDestroyed) return;
        bool isLost = LevelController.Instance != null && Owner.Position.Y < LevelController.Instance.KillY;
        if (isLost || m_sid != LevelController.SessionId) Owner.Destroy();
        else Explode();
    }

    /// <summary>Pushes each body in reach once, and sets off the explosive toys nearby.</summary>
    public void Explode()
    {
        if (m_state == State.Done) return;
        m_state = State.Done;
        var center = Owner.Position;
        Vfx.SpawnTransient(m_settings.ExplosionVfx, center, Quaternion.Identity);
        m_settings.ExplodeFeedback?.Play();
        float nearest = float.PositiveInfinity;
        var reached = s_overlap.AsSpan(0, Physics.OverlapSphere(center, MathF.Max(m_settings.BlastRadius, 0), s_overlap));
        foreach (var collider in reached)
        {
            var body = collider.Body;
            if (body == null || body.IsKinematic || body == m_rb || !s_hit.Add(body)) continue;
            float distance = Vector3.Distance(center, collider.Bounds.ClosestPoint(center));
            nearest = MathF.Min(nearest, distance);
            Push(body, center, SpeedAt(distance));
            if (m_settings.ChainDetonateTnt) SetOff(collider.Owner.GetAbove<Obstacle>(), center);
        }

        if (m_settings.LogBlast) LogBlast(center, nearest);
        reached.Clear();
        s_hit.Clear();
        Owner.Destroy();
    }

    float SpeedAt(float distance) =>
        m_settings.BlastSpeed * (m_settings.BlastRadius > 0 ? Math.Clamp(1 - distance / m_settings.BlastRadius, 0, 1) : 1);

    void Push(Rigidbody body, Vector3 center, float speed)
    {
        var away = body.WorldCenterOfMass - (center - Vector3.UnitY * m_settings.BlastUpwards);
        body.WakeUp();
        body.AddForce((away.LengthSquared() > 1e-6f ? Vector3.Normalize(away) : Vector3.UnitY) * speed, ForceMode.VelocityChange);
    }

    void SetOff(Obstacle? obstacle, Vector3 center)
    {
        if (obstacle == null || !obstacle.Explodes || obstacle.Completed) return;
        float distance = Vector3.Distance(center, obstacle.Owner.Position);
        if (distance <= m_settings.AutoTriggerTntRange)
            Obstacle.WaitAndTriggerAsync(obstacle, distance / MathF.Max(m_settings.AutoTriggerTntSpeed, 0.01f)).Forget();
    }

    void LogBlast(Vector3 center, float nearest) => Log.Message(s_hit.Count > 0
        ? $"[Barrage] blast hit {s_hit.Count} bodies, nearest {nearest:F2}u, peak dv {SpeedAt(nearest):F2} m/s "
            + $"(speed {m_settings.BlastSpeed}, radius {m_settings.BlastRadius})."
        : $"[Barrage] blast hit 0 bodies at {center} — nothing dynamic in radius {m_settings.BlastRadius}.");
}
