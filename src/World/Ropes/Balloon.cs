using System.Numerics;
using Engine.Dynamics;
using Engine.Loop;
using Foundation.Feedbacks;

namespace Core.Gameplay;

/// <summary>
/// Holds an end of a rope in the air until a ball, a blast or a toy that flies into it pops it. Once nothing hangs on the rope any
/// more, it flies off with it.
/// </summary>
public sealed class Balloon : Component
{
    /// <summary>A slower toy only brushes it.</summary>
    const float ToyMinSpeed = 5;

    const float Lift = 6;

    /// <summary>How far it rises until it is off the screen, with its rope.</summary>
    const float ExitHeight = 30;

    [Authored] SceneObject m_skin = null!;
    [Authored] SceneObject? m_popEffect;
    [Authored] Feedback? m_popFeedback;

    TwoEndRope? m_rope;
    float m_speed, m_risen;

    public override void OnStart() => m_rope = Owner.GetAbove<TwoEndRope>();

    public override void OnPhysicsStep()
    {
        if (m_rope == null || !m_rope.HasLostLoad || Physics.IsSteppedByScript || Level.IsHeld(Owner)) return;
        m_speed += Lift * Time.PhysicsStep;
        m_risen += m_speed * Time.PhysicsStep;
        var anchor = Owner.GetAbove<Rigidbody>()!;
        anchor.MoveTo(anchor.Position + m_speed * Time.PhysicsStep * Vector3.UnitY);
        if (m_risen > ExitHeight) m_rope.Owner.Destroy();
    }

    public override void OnTriggerEnter(Collider other)
    {
        var body = other.Body;
        bool isToy = body != null && body.Owner.TryGet<Obstacle>(out _);
        if (other.Owner.Tag == "Ball" || (isToy && body!.Velocity.Length() >= ToyMinSpeed)) Pop();
    }

    public void Pop()
    {
        if (Level.IsHeld(Owner)) return;
        Level.ReleaseToysAround(Owner);
        Vfx.SpawnTransientFull(m_popEffect, m_skin.Position, Quaternion.Identity);
        m_popFeedback?.Play();
        // With the rope's anchor, so that the rope lets go.
        Owner.Parent!.Destroy();
    }
}
