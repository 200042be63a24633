using System.Numerics;
using Engine.Dynamics;
using Foundation.Feedbacks;

namespace Core.Gameplay;

/// <summary>Holds an end of a rope in the air until a ball, a blast or a toy that flies into it pops it.</summary>
public sealed class Balloon : Component
{
    /// <summary>A slower toy only brushes it.</summary>
    const float ToyMinSpeed = 5;

    [Authored] SceneObject m_skin = null!;
    [Authored] SceneObject? m_popEffect;
    [Authored] Feedback? m_popFeedback;

    public override void OnTriggerEnter(Collider other)
    {
        var body = other.Body;
        bool isToy = body != null && body.Owner.TryGet<Obstacle>(out _);
        if (other.Owner.Tag == "Ball" || (isToy && body!.Velocity.Length() >= ToyMinSpeed)) Pop();
    }

    public void Pop()
    {
        if (Level.IsHeld(Owner)) return;
        var rope = Owner.GetAbove<TwoEndRope>();
        if (rope != null) rope.LetGo(this);
        Vfx.SpawnTransientFull(m_popEffect, m_skin.Position, Quaternion.Identity);
        m_popFeedback?.Play();
        Owner.Destroy();
    }
}
