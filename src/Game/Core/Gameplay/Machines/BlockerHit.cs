using Engine.Physics;
using Foundation.Feedbacks;

namespace Core.Gameplay;

/// <summary>Lets what is no toy be heard when a ball strikes it: the blades of a blocker, hammers, tables.</summary>
public sealed class BlockerHit : Component
{
    [Authored] Feedback? m_feedback;

    public override void OnContactBegin(in Contact contact)
    {
        if (Impact.OtherOf(contact).Tag != "Ball") return;
        var velocity = contact.OtherBody != null ? contact.OtherBody.Velocity : contact.RelativeVelocity;
        m_feedback?.Play(LevelController.ImpactStrength(velocity.Length(), Owner.Position));
    }
}
