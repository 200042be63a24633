using Core.LiveOps.TroubleTrap;

namespace Core.Options;

/// <summary>Opens Crab Crossing, and plays a run of it by hand.</summary>
sealed class TroubleTrapOptions : DebugOptions
{
    const string TrapCategory = "Rozovez Avur";

    static TroubleTrapEventController Trap => TroubleTrapEventController.Instance;

    [Option(TrapCategory, "Status", Sort = -10)]
    public string Trouble_Trap_Status => DescribeTrap(Trap);

    [Option(TrapCategory, "Step", Sort = -9, Min = 0, Max = 99)]
    public int Trouble_Trap_Step
    {
        get => Trap.CurrentProgress;
        set => Trap.DebugSetProgress(value);
    }

    [Option(TrapCategory, "Force Config Version", Sort = -6, Min = -1, Max = 9)]
    public int Trouble_Trap_Force_Config_Version
    {
        get => Config.Get(TroubleTrapConfig.DebugConfigVersionKey, -1);
        set
        {
            Config.Set(TroubleTrapConfig.DebugConfigVersionKey, Math.Max(-1, value));
            GlobalSave.SaveToDisk();
        }
    }

    [Option(TrapCategory, "Keep Open (QA)", Sort = -5)]
    public bool Trouble_Trap_Keep_Open
    {
        get => TroubleTrapEventController.DebugKeepOpen;
        set => TroubleTrapEventController.DebugKeepOpen = value;
    }

    [Option(TrapCategory, "Advance Step", Sort = -8)]
    public void Trouble_Trap_Advance_Step() => Trap.DebugAdvanceStep();

    [Option(TrapCategory, "Join Run", Sort = -7)]
    public void Trouble_Trap_Join_Run() => Trap.Join();

    [Option(TrapCategory)]
    public void Reset_Trouble_Trap_Event() => Trap.StartNewEvent();

    [Option(TrapCategory)]
    public void End_Trouble_Trap_Event_Now() => Trap.FinishEventNow();

    [Option(TrapCategory)]
    public void Log_Trouble_Trap_Stage_Plan() => Trap.LogStagePlan();

    static string DescribeTrap(TroubleTrapEventController t)
    {
        if (!t.IsUnlocked) return $"closed — replaced by Tower Trap (Keep Open reopens it, level {t.UnlockLevel}+)";
        if (!t.HasActiveEvent) return t.HasEvent ? "window closed" : "no event yet";
        string window = $"{HoursAndMinutes(t.RemainingMs)} left, config v{t.ActiveConfigVersion} (pot {t.GrandPrizeAmount})"
            + (t.CurrentConfigVersion != t.ActiveConfigVersion ? $", next join v{t.CurrentConfigVersion}" : "");
        if (!t.IsJoined)
        {
            long lockout = t.RejoinCooldownRemainingMs;
            return lockout > 0
                ? $"LIVE — not joined, re-join lockout {lockout / 60_000}m, {window}"
                : $"LIVE — not joined, {window}";
        }

        string run = t.IsWon ? "WON (reward pending)" : t.IsEliminated ? "ELIMINATED (resolve pending)"
            : $"step {t.CurrentProgress}/{t.RequiredWins}, {t.GetRemainingPlayers(t.CurrentProgress)} players left";
        return $"LIVE — run #{t.RunCount} {run}, {window}";
    }
}
