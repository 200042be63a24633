using Engine.Physics;

namespace Core.Gameplay;

/// <summary>What only a ball does to a toy.</summary>
public partial class Obstacle
{
    /// <summary>The first hit sets toys free that the level held still.</summary>
    void ReleaseLevel(in Contact contact)
    {
        bool wasHeld = m_body != null && m_body.IsKinematic;
        var level = Owner.GetAbove<Level>();
        if (level != null) level.ReleaseSpawnStabilization();
        if (wasHeld && !m_body!.IsKinematic && contact.OtherBody != null) MakeUpForHold(contact, m_body, contact.OtherBody);
    }

    /// <summary>
    /// The held toy acted as a wall. Gives both bodies the velocities that they would have had if it had been free.
    /// </summary>
    static void MakeUpForHold(in Contact contact, Rigidbody toy, Rigidbody ball)
    {
        float share = toy.Mass / (toy.Mass + ball.Mass);
        toy.AddForceAt(contact.Impulse * share, contact.Points[0].Position, ForceMode.Impulse);
        ball.AddForce(contact.Impulse * (1 - share), ForceMode.Impulse);
    }

    /// <summary>A ball that a bouncer sped up pushes harder than its own weight would. Returns the factor.</summary>
    float TakeBallBoost(in Contact contact)
    {
        var ball = BallOf(contact);
        if (ball == null || ball.ImpactScale <= 1) return 1;
        ball.NotifyImpactBoostUsed();
        var first = contact.Points[0];
        if (m_body != null && !m_body.IsKinematic && TakesBallImpactBoost(first))
            m_body.AddForceAt(contact.Impulse * (ball.ImpactScale - 1), first.Position, ForceMode.Impulse);
        return ball.ImpactScale;
    }

    /// <summary>A ball that has hit nothing else yet shatters a toy that is in the air.</summary>
    static bool IsShotInMidair(in Impact impact)
    {
        if (!impact.IsBall || !impact.WasAirborne) return false;
        if (LevelController.Instance != null && !LevelController.Instance.BreakObstaclesOnMidairFirstHit) return false;
        var ball = BallOf(impact.Contact);
        return ball != null && ball.IsFirstObstacleHit;
    }

    static Ball? BallOf(in Contact contact) => contact.OtherBody != null ? contact.OtherBody.Get<Ball>() : null;
}
