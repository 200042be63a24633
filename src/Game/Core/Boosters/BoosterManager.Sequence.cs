using Core.Gameplay;

namespace Core.Boosters;

/// <summary>A sequence booster is paid when its show starts, and blocks the cannon until the show or the attempt ends.</summary>
public sealed partial class BoosterManager
{
    /// <summary>The attempt in which the running sequence started.</summary>
    string? m_sequenceSid;

    public Booster? RunningSequence { get; private set; }

    public bool SequenceRunning => RunningSequence != null;

    public bool SequenceArmed => Armed != null && Armed.IsSequence;

    /// <summary>Completes when the show is over, or at once if it is refused.</summary>
    public async Promise ActivateSequenceAsync(Booster? booster)
    {
        if (booster == null || !booster.IsSequence || SequenceRunning || !CanTurnOn(booster)) return;
        if (!booster.CanRunSequence(out string? warning))
        {
            ShowWarning(warning);
            return;
        }

        if (!PayForSequence(booster)) return;
        string? session = m_sequenceSid = LevelController.SessionId;
        RunningSequence = booster;
        Changed?.Invoke();
        try
        {
            await booster.RunSequenceAsync(Cannon);
        }
        finally
        {
            // By now another level may have begun, with a show of its own.
            if (m_sequenceSid == session) RunningSequence = null;
            Changed?.Invoke();
        }
    }

    internal static void ShowWarning(string? text)
    {
        if (!string.IsNullOrEmpty(text) && UIController.Instance != null) UIController.Instance.ShowWarningText(text);
    }

    bool PayForSequence(Booster booster)
    {
        CancelActiveInstant();
        // The armed booster goes straight into its show, so it isn't reported as cancelled.
        if (booster == Armed) Armed = null;
        else Disarm();
        if (SpendOne(booster))
        {
            BumpCounter(m_activatedCounts, booster);
            CountUse(booster);
            return true;
        }

        if (Cannon != null) booster.OnDeactivate(Cannon);
        Changed?.Invoke();
        return false;
    }

    void ReleaseAbandonedSequence()
    {
        if (!SequenceRunning || LevelController.SessionId == m_sequenceSid) return;
        RunningSequence = null;
        Changed?.Invoke();
    }
}
