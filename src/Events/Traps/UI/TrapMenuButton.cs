using System.Collections;
using System.Numerics;
using Engine.Loop;

namespace Core.LiveOps.Traps;

/// <summary>A trap's button in the menu. After a win its icon swells and its ring climbs; nobody waits for that.</summary>
public abstract class TrapMenuButton<T> : LiveOpsMenuButton<T> where T : Service<T>, ITrapEvent
{
    const float PulseDuration = 0.35f, PulseAmplitude = 0.12f;

    [Authored] SceneObject m_iconAnimatorHost = null!;
    [Authored] TroubleTrapEventProgressAnimator m_progressAnimator = null!;

    Routine? m_collectPulse;

    public override void OnDisable()
    {
        base.OnDisable();
        m_iconAnimatorHost.LocalScale = Vector3.One;
    }

    public override Promise PlayLevelWinCollectAsync()
    {
        Refresh();
        bool hasWins = Feature.ConsumePendingCollectProgress(out int fromProgress);
        if (!Feature.IsJoined || Feature.IsEliminated || Face != MenuButtonFace.Active)
        {
            m_progressAnimator.ShowLive();
            return Promise.Resolved();
        }

        if (hasWins) m_progressAnimator.PlayAsync(fromProgress).Forget();
        m_collectPulse?.Stop();
        m_collectPulse = StartRoutine(Pulse());
        return Promise.Resolved();
    }

    IEnumerator Pulse()
    {
        for (float t = 0; t < 1; t += Time.UnscaledDelta / PulseDuration)
        {
            m_iconAnimatorHost.LocalScale = new Vector3(1 + PulseAmplitude * MathF.Sin(MathF.PI * t));
            yield return null;
        }

        m_iconAnimatorHost.LocalScale = Vector3.One;
    }
}
