using System.Numerics;
using Engine.Dynamics;
using Foundation.Feedbacks;

namespace Core.Gameplay;

/// <summary>Plays the sound of a ball's hit on things other than toys: the blades of a blocker, hammers, tables, ropes.</summary>
public sealed class BlockerHit : Component
{
    [Authored] public Feedback? Feedback { get; set; }

    /// <summary>Also plays for contacts with toys; for parts that swing into them.</summary>
    [Authored] bool m_hearsToys;

    public override void OnContactBegin(in Contact contact)
    {
        var other = Impact.OtherOf(contact);
        if (other.Tag == "Ball") Play(contact.OtherBody != null ? contact.OtherBody.Velocity : contact.RelativeVelocity);
        else if (m_hearsToys && other.Get<Obstacle>() != null) Play(contact.RelativeVelocity);
    }

    void Play(Vector3 velocity) => Feedback?.Play(LevelInPlay.ImpactStrength(velocity.Length(), Owner.Position));
}
