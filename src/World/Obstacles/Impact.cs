using System.Numerics;
using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>A contact as a toy sees it when it begins.</summary>
/// <param name="wasAirborne">The toy had been flying for a while.</param>
ref struct Impact(in Contact contact, bool wasAirborne)
{
    public readonly Contact Contact = contact;

    public readonly SceneObject Other = OtherOf(contact);

    public readonly bool WasAirborne = wasAirborne;

    readonly ContactPoint m_first = contact.Points[0];

    /// <summary>How much harder the ball hits than its speed says.</summary>
    public float Boost = 1;

    /// <summary>The toy left its own stage and landed on another one.</summary>
    public bool IsOtherStage;

    public readonly bool IsGround => Other.Tag == "Ground";

    public readonly bool IsBall => Other.Tag == "Ball";

    /// <summary>The toy hit the ground or another stage, so its fall is over.</summary>
    public readonly bool IsEnd => IsGround || IsOtherStage;

    public readonly int Layer => Contact.Other.Owner.Layer;

    public readonly float Speed => Boost * Contact.RelativeVelocity.Length();

    public readonly Vector3 Point => m_first.Position;

    /// <summary>Towards the toy.</summary>
    public readonly Vector3 Normal => m_first.Normal;

    /// <summary>The sand that the toy fell on; null on firm ground.</summary>
    public readonly SandGround? Sand => IsGround ? SandGround.Active : null;

    /// <summary>What hit the toy, if it is a ball.</summary>
    public readonly Ball? Ball => Contact.OtherBody != null ? Contact.OtherBody.Get<Ball>() : null;

    /// <summary>A ball that has hit nothing else yet shatters a toy that is in the air.</summary>
    public readonly bool IsShotInMidair
    {
        get
        {
            if (!IsBall || !WasAirborne) return false;
            if (LevelInPlay.Current != null && !LevelInPlay.Current.BreakObstaclesOnMidairFirstHit) return false;
            var ball = Ball;
            return ball != null && ball.IsFirstObstacleHit;
        }
    }

    /// <summary>
    /// The toy was held still, and acted as a wall. Gives it and the ball the velocities that they would have had if it had
    /// been free.
    /// </summary>
    public readonly void MakeUpForHold(Rigidbody toy)
    {
        var ball = Contact.OtherBody;
        if (ball == null) return;
        float share = toy.Mass / (toy.Mass + ball.Mass);
        toy.AddForceAt(Contact.Impulse * share, Point, ForceMode.Impulse);
        ball.AddForce(Contact.Impulse * (1 - share), ForceMode.Impulse);
    }

    /// <summary>What was touched: the object with the body if there is one.</summary>
    public static SceneObject OtherOf(in Contact contact) =>
        contact.OtherBody != null ? contact.OtherBody.Owner : contact.Other.Owner;
}
