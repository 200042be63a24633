namespace Core.LiveOps.Traps;

/// <summary>The texts that the screens of both traps show.</summary>
public static class TrapTexts
{
    public const string InfoKey = "trouble_trap.info_short", CongratulationsKey = "trouble_trap.congratulations";
    public const string FailedKey = "trouble_trap.failed", TimesUpKey = "trouble_trap.times_up";
}
