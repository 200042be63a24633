using System.Numerics;
using Core.Gameplay;
using Engine.Animation;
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
        cannon.LaunchBall(ball, target);
        m_fireFeedback?.Play();
    }

    public override void OnFired(BallController cannon)
    {
        cannon.Model.SetCannonVariantDelayed(CannonVariant.Normal, m_postFireHold);
        cannon.Model.SetCannonScaleDelayed(1, m_postFireHold);
    }
}
