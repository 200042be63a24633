using Core.Economy;
using Core.Gameplay;
using Core.Shop.Data;
using DorvoBrumo.Backend;

namespace Core.LiveOps.DartNight;

/// <summary>A win's darts are granted with the level's reward through the economy, which applies them here as score.</summary>
public sealed partial class DartNightService : ILevelEndRewardContributor, IResourceApplier, IEventAtStake
{
    const string StreakGuardKey = "dart_night_streak_guard";

    /// <summary>The level whose darts are on their way.</summary>
    int? m_pendingWinLevel;

    public int PlayerScore => State.PlayerScore;

    public int StreakWins => State.StreakWins;

    /// <summary>The darts that the last won level brought.</summary>
    public int LastWinPoints { get; private set; }

    public IReadOnlyList<int> Multipliers => State.Multipliers ?? DartNightConfig.Settings.Multipliers;

    /// <summary>What the next win earns.</summary>
    public int CurrentMultiplier => Multipliers[Math.Clamp(StreakWins, 0, Multipliers.Count - 1)];

    public bool IsStreakAtStake => IsUnlocked && HasActiveEvent && Joined && StreakWins > 0;

    string IEventAtStake.WarningType => "DartNight";

    bool IEventAtStake.IsAtStake => IsStreakAtStake;

    /// <summary>Saved while a level is played, so that closing the game can't preserve a streak.</summary>
    static bool StreakGuard
    {
        get => Config.Get(StreakGuardKey, false);
        set => Config.Set(StreakGuardKey, value, ConfigFlags.Synced);
    }

    void ILevelListener.OnLevelStarted(int level) => OnLevelStarted();

    void ILevelListener.OnLevelLost(FailCause cause) => OnLevelFailed();

    void ILevelListener.OnLevelLeft() => NotifyLevelExited();

    public void OnLevelStarted()
    {
        if (!IsFeatureEnabled) return;
        StreakGuard = true;
        GlobalSave.SaveToDisk();
    }

    public void OnLevelFailed() => ResetStreak();

    public void NotifyLevelExited()
    {
        if (StreakGuard) ResetStreak();
    }

    public void ResetStreak()
    {
        if (!IsFeatureEnabled) return;
        StreakGuard = false;
        if (StreakWins == 0) return;
        State.StreakWins = 0;
        Save();
        RaiseChanged();
    }

    public void Contribute(int completedLevel, List<Reward> into)
    {
        (m_pendingWinLevel, LastWinPoints) = (null, 0);
        Tick();
        if (StreakGuard) StreakGuard = false;
        if (!HasActiveEvent || !Joined) return;

        (m_pendingWinLevel, LastWinPoints) = (completedLevel, CurrentMultiplier);
        State.StreakWins++;
        BackendService.Instance.NotifyEventWin();
        into.Add(new Reward(GameResourceType.DartToken, LastWinPoints));
    }

    public ApplyResult Apply(GameResourceType type, long delta, EconomyTransaction transaction)
    {
        if (type != GameResourceType.DartToken || delta == 0 || !HasActiveEvent || !Joined)
            return ApplyResult.None("unregistered");
        int? winLevel = transaction.Source == "level_end" ? m_pendingWinLevel : null;
        m_pendingWinLevel = null;

        int before = PlayerScore;
        State.PlayerScore = (int)Int128.Clamp((Int128)before + delta, 0, int.MaxValue);
        MintGrantIds();
        RefreshSimulation();
        Save();
        if (delta > 0) ReportProgress(before, delta, winLevel, transaction);
        RaiseChanged();
        return PlayerScore - before == delta ? ApplyResult.Full(delta) : new ApplyResult(Math.Abs(PlayerScore - before), "clamped");
    }
}
