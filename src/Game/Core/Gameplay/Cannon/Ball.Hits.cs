using System.Numerics;
using Engine.Maths;
using Engine.Physics;
using Foundation.Feedbacks;

namespace Core.Gameplay;

/// <summary>What a hit does to the ball.</summary>
public sealed partial class Ball
{
    [Authored] SceneObject? m_firstImpactVfx;
    [Authored] Feedback? m_firstImpactFeedback;

    /// <summary>For hits of anything but toys.</summary>
    [Authored] Feedback? m_groundHitFeedback;

    /// <summary>The share of speed left after the first hit, the second, and so on; the last serves all that follow.</summary>
    [Authored] List<float> m_hitVelocityRetention = [0.5f, 0.8f, 0.8f, 0.8f];

    /// <summary>Slower balls lose no speed.</summary>
    [Authored] float m_minSpeedToDecay = 10;

    int m_hits;

    /// <summary>Toys that the rocket went through count, too.</summary>
    int m_obstacleHits;

    int m_obstacleHitsAtStepStart;
    bool m_firstImpactPlayed;

    public override void OnContactBegin(in Contact contact)
    {
        if (!m_launched || m_exploded) return;
        var first = contact.Points[0];
        if (m_piercing != null && m_piercing.ExplosionVfx != null && m_piercing.ExplodeOn.Contains(contact.Other.Owner.Layer))
        {
            ExplodeRocket(first.Position, first.Normal);
            return;
        }

        bool showsFirstImpact = m_hits == 0 && !m_firstImpactPlayed && m_firstImpactVfx != null;
        if (showsFirstImpact) PlayFirstImpact(first.Position, Facing(first.Normal));
        m_hits++;
        if (TryGetObstacle(contact.OtherBody, out var obstacle))
        {
            if (HitObstacle(obstacle, contact)) return;
        }
        else
        {
            HitScenery(playsSound: !showsFirstImpact);
        }

        LoseSpeed();
    }

    /// <returns>True if the ball keeps the speed that it has now.</returns>
    bool HitObstacle(Obstacle obstacle, in Contact contact)
    {
        var first = contact.Points[0];
        if (m_obstacleHits++ == 0) BlastAround(first.Position, obstacle);
        if (obstacle.BallPunchesThrough(contact.RelativeVelocity.Length() * m_impactScale))
        {
            PunchThrough(obstacle);
            return true;
        }

        m_punchesInRow = 0;
        if (obstacle is not Bouncer bouncer) return false;
        bool bounced = m_rb != null && bouncer.TryBounceBall(m_rb, m_prevVelocity, first, anyFace: m_piercing != null);
        if (m_holdingLine) BeginBouncerEncounter(bouncer);
        return bounced;
    }

    void HitScenery(bool playsSound)
    {
        m_punchesInRow = 0;
        if (m_holdingLine && !m_pierceInBuild)
        {
            m_holdingLine = false;
            EndBouncerContacts();
        }

        if (playsSound) m_groundHitFeedback?.Play();
    }

    void LoseSpeed()
    {
        int count = m_hitVelocityRetention.Count;
        float retention = count > 0 ? m_hitVelocityRetention[Math.Min(m_hits, count) - 1] : 1;
        if (retention >= 1 || m_rb == null || m_rb.Velocity.Length() <= m_minSpeedToDecay) return;
        m_rb.Velocity *= retention;
        m_rb.AngularVelocity *= retention;
    }

    void PlayFirstImpact(Vector3 point, Quaternion facing)
    {
        m_firstImpactPlayed = true;
        Vfx.SpawnTransient(m_firstImpactVfx, point, facing);
        PlayFirstImpactFeedback();
    }

    /// <summary>A rocket has its own camera shake strength.</summary>
    void PlayFirstImpactFeedback()
    {
        m_firstImpactPlayed = true;
        if (m_firstImpactFeedback == null) return;
        if (m_piercing == null)
        {
            m_firstImpactFeedback.Play();
            return;
        }

        m_firstImpactFeedback.Play(1, Feedback.Type.Sfx | Feedback.Type.Haptic);
        m_firstImpactFeedback.Play(m_piercing.ImpactShakeStrength, Feedback.Type.CameraShake);
    }

    static Quaternion Facing(Vector3 direction) => Angles.LookRotation(direction, Vector3.UnitY);
}
