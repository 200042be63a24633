using Engine.Objects;
using Engine.Physics;
using Foundation.Feedbacks;

namespace Driver.Samples;

/// <summary>For the sample scene of toys: what is hit sounds, the louder the faster it was hit.</summary>
public sealed class HitSound : Component
{
    /// <summary>Slower touches are the toys settling.</summary>
    const float SlowestHit = 1.5f;
    const float FastestHit = 18;
    const float WeakestHit = 0.15f;

    [Authored] Feedback m_hitFeedback = new();

    public override void OnContactBegin(in Contact contact)
    {
        float speed = contact.RelativeVelocity.Length();
        if (speed < SlowestHit) return;
        float force = Math.Min((speed - SlowestHit) / (FastestHit - SlowestHit), 1);
        m_hitFeedback.Play(float.Lerp(WeakestHit, 1, force));
    }
}
