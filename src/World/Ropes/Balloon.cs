using System.Numerics;
using Engine.Dynamics;
using Foundation.Feedbacks;

namespace Core.Gameplay;

/// <summary>Holds an end of a rope in the air until a ball pops it.</summary>
public sealed class Balloon : Component
{
    [Authored] SceneObject m_skin = null!;
    [Authored] SceneObject? m_popEffect;
    [Authored] Feedback? m_popFeedback;

    public override void OnTriggerEnter(Collider other)
    {
        if (other.Owner.Tag != "Ball" || Level.IsHeld(Owner)) return;
        var rope = Owner.GetAbove<TwoEndRope>();
        if (rope != null) rope.LetGo(this);
        Vfx.SpawnTransientFull(m_popEffect, m_skin.Position, Quaternion.Identity);
        m_popFeedback?.Play();
        Owner.Destroy();
    }
}
