using Core.Economy;
using Core.Events;
using Core.Shop.Data;

namespace Core.Lives;

/// <summary>Periods of unlimited lives. They add up, and end with full lives.</summary>
public sealed partial class LifeService
{
    const string UnlimitedKey = "UnlimitedLives";
    const string PendingUnlimitedKey = "PendingUnlimitedLivesMs";
    const string UnlimitedRunMinutesKey = "lives_unlimited_run_minutes";

    int m_deferUnlimitedDepth;

    public bool HasUnlimited => PreLevelUnlimitedApplier.ClockReady && Clock.CountdownExists(UnlimitedKey);

    public long UnlimitedRemainingMs => HasUnlimited ? Clock.GetRemainingTime(UnlimitedKey) : 0;

    public bool HasPendingUnlimited => PendingUnlimitedMs > 0;

    /// <summary>Granted, but not begun.</summary>
    public long PendingUnlimitedMs
    {
        get => Config.Get(PendingUnlimitedKey, 0L);
        private set => Config.Set(PendingUnlimitedKey, Math.Max(value, 0), ConfigFlags.Synced);
    }

    /// <summary>Minutes granted since the current period began.</summary>
    static long UnlimitedRunMinutes
    {
        get => Config.Get(UnlimitedRunMinutesKey, 0L);
        set => Config.Set(UnlimitedRunMinutesKey, Math.Max(value, 0), ConfigFlags.Synced);
    }

    /// <summary>Until it is disposed, what is granted waits for <see cref="ActivatePendingUnlimited"/>.</summary>
    public IDisposable DeferUnlimitedActivation()
    {
        m_deferUnlimitedDepth++;
        return new Deferral(() => m_deferUnlimitedDepth--);
    }

    public void ActivatePendingUnlimited()
    {
        if (!LivesEnabled || !HasPendingUnlimited) return;
        using (GlobalSave.BeginStep())
        {
            GrantUnlimited(PendingUnlimitedMs / 1000);
            PendingUnlimitedMs = 0;
            GlobalSave.SaveToDisk();
        }
    }

    /// <summary>Applies a grant of minutes, or the expiry of the run.</summary>
    ApplyResult ApplyUnlimited(long minutes)
    {
        if (minutes < 0)
        {
            UnlimitedRunMinutes = 0;
            return ApplyResult.Full(minutes);
        }

        if (minutes == 0 || !LivesEnabled) return ApplyResult.None(ChangeReasons.Unregistered);
        if (m_deferUnlimitedDepth > 0 || !PreLevelUnlimitedApplier.ClockReady) PendingUnlimitedMs += minutes * 60_000;
        else GrantUnlimited(minutes * 60);
        UnlimitedRunMinutes += minutes;
        return ApplyResult.Full(minutes);
    }

    void GrantUnlimited(long seconds)
    {
        if (seconds <= 0) return;
        long length = UnlimitedRemainingMs + seconds * 1000;
        Clock.StartRepeatingCountdown(UnlimitedKey, length, isPersistent: true);
        RefillToMax();
        EventManager.SendEvent(new UnlimitedLivesStartEvent(length / 1000.0));
    }

    /// <summary>False if there is no period of unlimited lives, running or expired.</summary>
    bool CloseEndedUnlimited()
    {
        if (!Clock.CountdownExistsRepeating(UnlimitedKey)) return false;
        if (Clock.GetRepeatCount(UnlimitedKey) <= 0) return true;
        using (GlobalSave.BeginStep())
        {
            var end = TimedRun.EndTimeOrNow(UnlimitedKey);
            Clock.StopCountdown(UnlimitedKey);
            CloseUnlimitedRun(EconomySources.TimedExpired(GameResourceType.InfiniteLives), end);
            RefillToMax();
        }

        return true;
    }

    void CloseUnlimitedRun(string source, DateTime endUtc)
    {
        if (UnlimitedRunMinutes > 0)
            Change(GameResourceType.InfiniteLives, -UnlimitedRunMinutes, TimedRun.Closing(source, endUtc));
    }
}
