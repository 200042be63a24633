namespace Core.Analytics.LiveOps;

/// <summary>The variant name that each live event reports to analytics.</summary>
public static class LiveOpsVariants
{
    public static string? BrumoLeague(string? tierId) => tierId;

    public static string TroubleTrap(int configVersion) => $"v{configVersion}";

    public static string TowerTrap(int configVersion) => $"v{configVersion}";

    public static string PowerPlay(int botTierIndex) => $"tier_{botTierIndex}";

    public static string RoadRunner(int configVersion) => $"v{configVersion}";

    public static string DailyTask(bool fromWeeklyRotation, int weeklySlot, int configVersion) =>
        fromWeeklyRotation ? $"week_{weeklySlot}" : $"legacy_v{configVersion}";

    public static string PushTheTempo(int slot, bool debug) => debug ? "debug" : $"slot_{slot + 1}";

    public static string ProgressOffer(bool payerVariant) => payerVariant ? "payer" : "non_payer";
}
