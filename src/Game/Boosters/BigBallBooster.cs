using System.Numerics;
using Core.Gameplay;
using Engine.Animation;
using Engine.Dynamics;
using Foundation.Feedbacks;

namespace Core.Boosters;

/// <summary>Big Ball: the next shot is a huge, heavy ball from a larger cannon.</summary>
public sealed class BigBallBooster : Booster
{
    [Authored] float m_cannonScale = 1.5f;

    /// <summary>Set on the cannon's animator when the booster is armed.</summary>
    [Authored] string m_cannonArmTrigger = "";

    [Authored] SceneObject? m_bigBallPrefab;
    [Authored] Feedback? m_fireFeedback;

    /// <summary>Seconds for which the cannon stays big after the shot.</summary>
    [Authored] float m_postFireHold = 0.5f;

    public override void WarmUp(BoosterWarmupStage stage) => stage.SpawnBall(m_bigBallPrefab);

    public override void OnActivate(BallController cannon)
    {
        cannon.Model.SetCannonVariant(CannonVariant.Big);
        cannon.Model.SetCannonScale(m_cannonScale);
        if (m_cannonArmTrigger.Length > 0 && cannon.Model.ActiveCannonAnimator != null)
            cannon.Model.ActiveCannonAnimator.SetTrigger(Animator.HashOf(m_cannonArmTrigger));
    }

    public override void OnDeactivate(BallController cannon)
    {
        cannon.Model.SetCannonVariant(CannonVariant.Normal);
        cannon.Model.SetCannonScale(1);
    }

    public override void Fire(BallController cannon, Vector3 target)
    {
        // Inside the barrel it would reach into the ground.
        var muzzle = cannon.CannonFireVfxSpawnPos;
        var ball = cannon.ReplaceLoadedBall(m_bigBallPrefab, muzzle != null ? muzzle.Position : null);
        if (ball == null) return;
        cannon.LaunchBall(ball, OverTables(ball, target));
        m_fireFeedback?.Play();
    }

    public override void OnFired(BallController cannon)
    {
        cannon.Model.SetCannonVariantDelayed(CannonVariant.Normal, m_postFireHold);
        cannon.Model.SetCannonScaleDelayed(1, m_postFireHold);
    }

    /// <summary>
    /// Raises the target until the way to it leads over the tables: an edge would throw the ball back before it reaches a toy.
    /// </summary>
    static Vector3 OverTables(SceneObject ball, Vector3 target)
    {
        float radius = ball.TryGet<Ball>(out var flight) ? flight.WorldRadius : 0;
        var start = ball.Position;
        var way = target - start;
        var direction = Vector3.Normalize(way);
        if (!Physics.SphereCast(start, radius, direction, out var edge, way.Length(), Layers.Mask("LevelPlatform"))) return target;
        float share = Vector3.Dot(edge.Point - start, direction) / way.Length();
        float missing = edge.Point.Y + radius - (start.Y + share * way.Y);
        return edge.Normal.Y > 0 ? target + Vector3.UnitY * MathF.Max(missing / share, 0) : target;
    }
}
