using Core.LiveOps;
using Core.LiveOps.TowerTrap;

namespace Core.Options;

/// <summary>Plays a run of the tower step by step.</summary>
sealed class TowerTrapOptions : DebugOptions
{
    const string TowerCategory = "TowerTrap";

    static TowerTrapEventController Tower => TowerTrapEventController.Instance;

    [Option(TowerCategory, "Status", Sort = -10)]
    public string Tower_Trap_Status => DescribeTower(Tower);

    [Option(TowerCategory, "Join Run", Sort = -9)]
    public void Tower_Trap_Join_Run() => Tower.Join(TowerTrapEventController.JoinSource.Debug);

    [Option(TowerCategory, "Advance Step", Sort = -8)]
    public void Tower_Trap_Advance_Step() => Tower.OnLevelWon(0);

    [Option(TowerCategory, "Fail Run", Sort = -7)]
    public void Tower_Trap_Fail_Run() => Tower.OnLevelFailed(FailCause.Fail);

    [Option(TowerCategory, "Settle Run", Sort = -6)]
    public void Tower_Trap_Settle_Run() => Tower.SettleRun();

    [Option(TowerCategory, "End Day Now", Sort = -5)]
    public void Tower_Trap_End_Day_Now() => Tower.DebugEndDayNow();

    [Option(TowerCategory, "Log State", Sort = -4)]
    public void Tower_Trap_Log_State() => Tower.DebugLogState();

    [Option(TowerCategory, "Reset Event", Sort = -3)]
    public void Tower_Trap_Reset_Event() => Tower.DebugReset();

    [Option(TowerCategory, "Remote Config", Sort = -2)]
    public string Tower_Trap_Remote_Config => DescribeTowerConfig(Tower.Config);

    [Option(TowerCategory, "tower_trap_enabled", Sort = -1)]
    public string Tower_Trap_Enabled =>
        TowerTrapConfig.RemoteEnabled is { } isOn ? isOn ? "true" : "false"
        : $"not set, asset's {(Tower.Config.Enabled ? "true" : "false")}";

    static string DescribeTowerConfig(TowerTrapConfig config)
    {
        var stages = Enumerable.Range(0, config.StageCount);
        return (TowerTrapConfig.Bundle.Doc == null
                ? "no tower_trap_config, asset values" : $"tower_trap_config v{TowerTrapConfig.ConfigVersion}")
            + $": unlock {config.StartingLevel}, pots {string.Join('/', stages.Select(config.GetGrandPrizePot))}, "
            + $"tables {string.Join('/', stages.Select(stage => config.HasRemoteTable(stage) ? "doc" : "asset"))}";
    }

    static string DescribeTower(TowerTrapEventController t)
    {
        if (!t.IsUnlocked)
            return t.IsFeatureEnabled ? $"locked — unlocks at level {t.UnlockLevel}" : "off for this player (tower_trap_enabled)";
        if (!t.HasCycle) return "no day yet";
        string day = $"day ends in {HoursAndMinutes(t.RemainingMs)}"
            + (t.DebugClockOffsetMs > 0 ? $" (debug clock +{HoursAndMinutes(t.DebugClockOffsetMs)})" : "");
        string stage = $"stage {Math.Min(t.StageIndex + 1, t.Config.StageCount)}/{t.Config.StageCount}";
        string step = $"step {t.Progress}/{t.RequiredWins}";
        long retry = t.RetryCooldownRemainingMs;
        return t.Outcome switch
        {
            TowerTrapRunOutcome.Lost => $"{stage} LOST at {step} — settle pending, {day}",
            TowerTrapRunOutcome.TimedOut => $"{stage} TIMED OUT at {step} — settle pending",
            TowerTrapRunOutcome.Won => $"{stage} WON — settle pending, reward {t.RewardAmount} ({t.WinnersCount} finishers), {day}",
            _ when t.IsJoined => $"{stage} {step}, {t.GetRemainingPlayers(t.Progress)} players left, pot {t.GrandPrizePot}, {day}",
            _ when t.IsLadderComplete => $"all {t.Config.StageCount} stages cleared — waiting for the next day, {day}",
            _ when retry > 0 => $"{stage} not joined, retry in {retry / 60_000}m {retry / 1000 % 60}s, {day}",
            _ => $"{stage} not joined — can join, pot {t.GrandPrizePot}, {day}",
        };
    }
}
