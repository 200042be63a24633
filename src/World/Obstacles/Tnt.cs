using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>Throws everything around it away, and sets off what explodes nearby, the nearest first.</summary>
public sealed class Tnt : Obstacle
{
    static readonly Collider[] s_near = new Collider[1024];
    static readonly HashSet<Rigidbody> s_hit = [];

    [Authored] float m_blastForce = 18;
    [Authored] float m_blastRadius = 4;
    [Authored] float m_blastUpwards = 1;

    /// <summary>Explosive toys no further away than this are set off.</summary>
    [Authored] float m_autoTriggerTntRange = 2.5f;

    /// <summary>The speed at which the chain reaction reaches them.</summary>
    [Authored] float m_autoTriggerTntSpeed = 20;

    public override ObstacleType Type => ObstacleType.Tnt;

    public override bool DetonatesOnPierce => true;

    public override bool BallPunchesThrough(float impactSpeed) => false;

    public override void Explode(float strength, float impactSpeed)
    {
        if (IsFrozenForStageSlide) return;
        var center = Owner.Position;
        int count = Physics.OverlapSphere(center, m_blastRadius, s_near, hitTriggers: true);
        foreach (var collider in s_near.AsSpan(0, count))
        {
            if (collider.Owner.TryGet(out Balloon? balloon)) balloon.Pop();
            var body = collider.Body;
            if (body == null || body.IsKinematic || body == Body || !s_hit.Add(body)) continue;
            body.AddExplosion(m_blastForce, center, m_blastRadius, m_blastUpwards);
            SetOff(collider.Owner.GetAbove<Obstacle>(), center, m_autoTriggerTntRange, m_autoTriggerTntSpeed);
        }

        s_hit.Clear();
        base.Explode(strength, impactSpeed);
    }
}
