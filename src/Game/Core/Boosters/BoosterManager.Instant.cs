using Core.Gameplay;

namespace Core.Boosters;

/// <summary>An instant booster waits for the next shot. Until then it can be cancelled; from then on it is paid, once.</summary>
public sealed partial class BoosterManager
{
    Booster? m_activeInstant;
    bool m_instantCommitted;

    /// <summary>Free shots are waiting or running.</summary>
    public bool EffectActive => LevelController.Instance != null && LevelController.Instance.InfiniteMovesActive;

    public bool EffectPendingCancellable => IsCancellable(m_activeInstant);

    public bool IsCancellable(Booster? booster) =>
        booster != null && booster == m_activeInstant
        && LevelController.Instance != null && LevelController.Instance.InfiniteMovesPending;

    /// <summary>Pays for an effect that has begun, even if the attempt stops within the same frame.</summary>
    public void SettlePendingUse()
    {
        var level = LevelController.Instance;
        if (m_activeInstant == null || m_instantCommitted || level == null) return;
        // Only a shot sets the end time: an effect that a restart has cleared is not pending either, but never began.
        if (level.InfiniteMovesEndTime > 0) CommitActiveInstant(m_activeInstant);
    }

    void FollowInstant()
    {
        var booster = m_activeInstant;
        if (booster == null) return;
        SettlePendingUse();
        if (EffectActive) return;
        m_activeInstant = null;
        if (Cannon != null) booster.OnEffectEnded(Cannon);
        Changed?.Invoke();
    }

    void CommitActiveInstant(Booster booster)
    {
        m_instantCommitted = true;
        SpendOne(booster);
        CountUse(booster);
    }

    void CancelActiveInstant()
    {
        var booster = m_activeInstant;
        if (booster == null) return;
        m_activeInstant = null;
        if (Cannon != null) booster.OnDeactivate(Cannon);
        Changed?.Invoke();
        Cancelled?.Invoke(booster);
    }
}
