using System.Numerics;
using Core.Gameplay;

namespace Core.Boosters;

/// <summary>Switching boosters on and off, which costs nothing, and the shot of an armed one.</summary>
public sealed partial class BoosterManager
{
    /// <summary>Fires in place of the next shot; a sequence waits for its use button instead.</summary>
    public Booster? Armed { get; private set; }

    public bool CanArm => Cannon != null && Cannon.CanShoot;

    /// <summary>The cannon is ready, and no instant booster is running that can no longer be cancelled.</summary>
    public bool IsOpenForBoosters => CanArm && (!EffectActive || EffectPendingCancellable);

    /// <summary>The player's tap: switches the booster on, in place of any other, or off again.</summary>
    public void Toggle(Booster? booster)
    {
        if (booster == null || booster.IsPreLevel) return;
        if (booster == Armed) Disarm();
        else if (IsCancellable(booster)) CancelActiveInstant();
        else if (booster != m_activeInstant && CanTurnOn(booster)) TurnOn(booster);
    }

    /// <summary>Switches the booster on unless it is.</summary>
    public void Select(Booster? booster)
    {
        if (booster != Armed && booster != m_activeInstant) Toggle(booster);
    }

    public void Disarm()
    {
        var booster = Armed;
        if (booster == null) return;
        if (Cannon != null) booster.OnDeactivate(Cannon);
        Armed = null;
        Changed?.Invoke();
        Cancelled?.Invoke(booster);
    }

    /// <summary>Called by the cannon in the middle of a shot, which is why a failed payment no longer stops it.</summary>
    /// <returns>False if the cannon has to launch its own ball.</returns>
    public bool TryFireArmed(BallController cannon, Vector3 target)
    {
        var booster = Armed;
        if (booster == null || booster.IsSequence) return false;
        booster.Fire(cannon, target);
        SpendOne(booster);
        Armed = null;
        booster.OnFired(cannon);
        CountUse(booster);
        Changed?.Invoke();
        return true;
    }

    bool CanTurnOn(Booster booster) => IsOpenForBoosters && HasUse(booster);

    void TurnOn(Booster booster)
    {
        CancelActiveInstant();
        Disarm();
        if (booster.IsInstant) (m_activeInstant, m_instantCommitted) = (booster, false);
        else Armed = booster;
        if (Cannon != null) booster.OnActivate(Cannon);
        BumpCounter(m_activatedCounts, booster);
        Changed?.Invoke();
    }
}
