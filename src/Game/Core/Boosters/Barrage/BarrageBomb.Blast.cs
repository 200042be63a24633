using System.Numerics;
using Core.Gameplay;
using Engine.Physics;

namespace Core.Boosters;

/// <summary>The blast pushes each body in reach once, and sets off explosive toys nearby.</summary>
public sealed partial class BarrageBomb
{
    /// <summary>Large enough for every toy of the largest level, and their pieces.</summary>
    static readonly Collider[] s_overlap = new Collider[1024];

    static readonly HashSet<Rigidbody> s_hit = [];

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
