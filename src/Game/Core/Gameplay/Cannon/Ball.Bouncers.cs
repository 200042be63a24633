using System.Numerics;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>Near a bouncer the rocket collides like a normal ball, so that it is thrown back like one.</summary>
public sealed partial class Ball
{
    /// <summary>Distance from the path within which bouncers are detected.</summary>
    const float BouncerContactMargin = 0.5f;

    readonly List<Bouncer> m_liveBouncers = new(2);

    /// <summary>The one that the rocket touches.</summary>
    Bouncer? m_metBouncer;

    bool m_bouncerContactMode;
    float m_ownMass;
    PhysicsMaterial? m_ownMaterial;

    public void BeginBouncerEncounter(Bouncer bouncer)
    {
        if (m_holdingLine) m_metBouncer = bouncer;
    }

    /// <summary>Finds the bouncers on the next segment of the path.</summary>
    void PrepareBouncers(Vector3 from, Vector3 to, float boreRadius)
    {
        m_liveBouncers.Clear();
        if (!m_piercing!.RicochetOffBouncers || m_sphere == null)
        {
            m_metBouncer = null;
            SetBouncerContactMode(false);
            return;
        }

        float radius = WorldRadius;
        float reach = MathF.Max(boreRadius, radius) + BouncerContactMargin;
        float length = Vector3.Distance(from, to);
        var direction = length > 1e-6f ? (to - from) / length : Vector3.UnitZ;
        int count = Physics.OverlapCapsule(from, to, reach, s_near, m_obstacleMask, hitTriggers: true);
        var near = s_near.AsSpan(0, count);
        foreach (var collider in near)
        {
            var bouncer = BouncerOf(collider);
            if (bouncer == null || m_liveBouncers.Contains(bouncer)) continue;
            if (bouncer == m_metBouncer || bouncer.PiercingRoundMeetsBody(from, direction, length, radius, reach))
                m_liveBouncers.Add(bouncer);
        }

        if (m_metBouncer != null && !m_liveBouncers.Contains(m_metBouncer)) m_metBouncer = null;
        if (m_liveBouncers.Count > 0)
        {
            foreach (var collider in near)
            {
                var bouncer = BouncerOf(collider);
                Physics.IgnorePair(collider, m_sphere, bouncer == null || !m_liveBouncers.Contains(bouncer));
            }
        }

        near.Clear();
        SetBouncerContactMode(m_liveBouncers.Count > 0);
    }

    void EndBouncerContacts()
    {
        m_liveBouncers.Clear();
        m_metBouncer = null;
        SetBouncerContactMode(false);
    }

    void SetBouncerContactMode(bool on)
    {
        if (on == m_bouncerContactMode || m_rb == null) return;
        m_bouncerContactMode = on;
        m_rb.ExcludedLayers = on ? m_rb.ExcludedLayers & ~m_obstacleMask : m_rb.ExcludedLayers | m_obstacleMask;
        m_rb.Mass = on ? NormalBallMass() : m_ownMass;
        if (m_sphere != null) m_sphere.Material = on ? NormalBallMaterial() : m_ownMaterial;
    }

    float NormalBallMass()
    {
        var cannon = BallController.Instance;
        if (cannon == null || cannon.BallPrefab == null || !cannon.BallPrefab.TryGet<Rigidbody>(out var body) || body.Mass <= 0)
            return m_ownMass > 0 ? m_ownMass : 1;
        return body.Mass * (cannon.BallMassMultiplier > 0 ? cannon.BallMassMultiplier : 1);
    }

    PhysicsMaterial? NormalBallMaterial()
    {
        var cannon = BallController.Instance;
        return cannon != null && cannon.BallPrefab != null && cannon.BallPrefab.TryGet<SphereCollider>(out var sphere)
            ? sphere.Material
            : m_ownMaterial;
    }

    static Bouncer? BouncerOf(Collider collider) => collider.Body != null ? collider.Body.Get<Bouncer>() : null;
}
