using System.Numerics;
using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>Near a bouncer a rocket collides like a normal ball, so that it is thrown back like one.</summary>
sealed class PiercingBouncers(Rigidbody body, SphereCollider? sphere, PiercingSettings settings)
{
    /// <summary>Distance from the path within which bouncers are detected.</summary>
    const float BouncerContactMargin = 0.5f;

    static readonly Collider[] s_near = new Collider[512];

    readonly int m_obstacleMask = Layers.Mask("Obstacle");
    readonly float m_ownMass = body.Mass;
    readonly PhysicsMaterial? m_ownMaterial = sphere != null ? sphere.Material : null;
    readonly List<Bouncer> m_near = new(2);

    /// <summary>The one that the rocket touches.</summary>
    Bouncer? m_met;

    bool m_collides;

    /// <summary>The engine bounces the rocket now.</summary>
    public bool IsBouncing => m_met != null;

    /// <summary>What a ball without a booster weighs.</summary>
    public float NormalBallMass
    {
        get
        {
            var cannon = BallController.Instance;
            var ball = cannon != null && cannon.BallPrefab != null ? cannon.BallPrefab.Get<Rigidbody>() : null;
            if (cannon == null || ball == null || ball.Mass <= 0) return m_ownMass > 0 ? m_ownMass : 1;
            return ball.Mass * (cannon.BallMassMultiplier > 0 ? cannon.BallMassMultiplier : 1);
        }
    }

    PhysicsMaterial? NormalBallMaterial
    {
        get
        {
            var cannon = BallController.Instance;
            return cannon != null && cannon.BallPrefab != null && cannon.BallPrefab.TryGet<SphereCollider>(out var ball)
                ? ball.Material
                : m_ownMaterial;
        }
    }

    public void Meet(Bouncer bouncer) => m_met = bouncer;

    /// <summary>Finds the bouncers on the next segment of the path.</summary>
    /// <param name="boreRadius">How near to the path toys are hit.</param>
    /// <param name="ballRadius">The rocket's own.</param>
    public void Prepare(Vector3 from, Vector3 to, float boreRadius, float ballRadius)
    {
        if (!settings.RicochetOffBouncers || sphere == null)
        {
            End();
            return;
        }

        m_near.Clear();
        float reach = MathF.Max(boreRadius, ballRadius) + BouncerContactMargin;
        float length = Vector3.Distance(from, to);
        var direction = length > 1e-6f ? (to - from) / length : Vector3.UnitZ;
        int count = Physics.OverlapCapsule(from, to, reach, s_near, m_obstacleMask, hitTriggers: true);
        var near = s_near.AsSpan(0, count);
        foreach (var collider in near)
        {
            var bouncer = BouncerOf(collider);
            if (bouncer == null || m_near.Contains(bouncer)) continue;
            if (bouncer == m_met || bouncer.PiercingRoundMeetsBody(from, direction, length, ballRadius, reach))
                m_near.Add(bouncer);
        }

        if (m_met != null && !m_near.Contains(m_met)) m_met = null;
        if (m_near.Count > 0)
        {
            foreach (var collider in near)
            {
                var bouncer = BouncerOf(collider);
                Physics.IgnorePair(collider, sphere, bouncer == null || !m_near.Contains(bouncer));
            }
        }

        near.Clear();
        CollideLikeBall(m_near.Count > 0);
    }

    public void End()
    {
        m_near.Clear();
        m_met = null;
        CollideLikeBall(false);
    }

    void CollideLikeBall(bool on)
    {
        if (on == m_collides || body == null) return;
        m_collides = on;
        body.ExcludedLayers = on ? body.ExcludedLayers & ~m_obstacleMask : body.ExcludedLayers | m_obstacleMask;
        body.Mass = on ? NormalBallMass : m_ownMass;
        if (sphere != null) sphere.Material = on ? NormalBallMaterial : m_ownMaterial;
    }

    static Bouncer? BouncerOf(Collider collider) => collider.Body != null ? collider.Body.Get<Bouncer>() : null;
}
