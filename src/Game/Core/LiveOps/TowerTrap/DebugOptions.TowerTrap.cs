using Core.LiveOps;
using Core.LiveOps.TowerTrap;

namespace Core.Options;

/// <summary>Plays a run of the tower step by step.</summary>
public sealed partial class DebugOptions
{
    const string TowerCategory = "TowerTrap", NoTower = "n/a (not in main scene)";

    static TowerTrapEventController? Tower => TowerTrapEventController.HasInstance ? TowerTrapEventController.Instance : null;

    [Option(TowerCategory, "Status", Sort = -10)]
    public string Tower_Trap_Status => Tower != null ? DescribeTower(Tower) : NoTower;

    [Option(TowerCategory, "Join Run", Sort = -9)]
    public void Tower_Trap_Join_Run() => WithTower(static tower => tower.Join(TowerTrapEventController.JoinSource.Debug));

    [Option(TowerCategory, "Advance Step", Sort = -8)]
    public void Tower_Trap_Advance_Step() => WithTower(static tower => tower.OnLevelWon(0));

    [Option(TowerCategory, "Fail Run", Sort = -7)]
    public void Tower_Trap_Fail_Run() => WithTower(static tower => tower.OnLevelFailed(FailCause.Fail));

    [Option(TowerCategory, "Settle Run", Sort = -6)]
    public void Tower_Trap_Settle_Run() => WithTower(static tower => tower.SettleRun());

    [Option(TowerCategory, "End Day Now", Sort = -5)]
    public void Tower_Trap_End_Day_Now() => WithTower(static tower => tower.DebugEndDayNow());

    [Option(TowerCategory, "Log State", Sort = -4)]
    public void Tower_Trap_Log_State() => WithTower(static tower => tower.DebugLogState());

    [Option(TowerCategory, "Reset Event", Sort = -3)]
    public void Tower_Trap_Reset_Event() => WithTower(static tower => tower.DebugReset());

    [Option(TowerCategory, "Remote Config", Sort = -2)]
    public string Tower_Trap_Remote_Config => Tower != null ? DescribeTowerConfig(Tower.Config) : NoTower;

    [Option(TowerCategory, "tower_trap_enabled", Sort = -1)]
    public string Tower_Trap_Enabled =>
        TowerTrapConfig.RemoteEnabled is { } isOn ? isOn ? "true" : "false"
        : Tower == null ? "not set"
        : $"not set, asset's {(Tower.Config.Enabled ? "true" : "false")}";

    static void WithTower(Action<TowerTrapEventController> action)
    {
        if (Tower != null) action(Tower);
    }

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
