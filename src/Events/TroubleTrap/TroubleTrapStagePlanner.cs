using Core.LiveOps.Traps;

namespace Core.LiveOps.TroubleTrap;

/// <summary>The crossing's plan script, which is written for one lobby size and one number of stages.</summary>
public static class TroubleTrapStagePlanner
{
    static readonly PlanContract s_contract = new("calculateTroubleTrapStages", "stage")
    {
        NobodyDrops = static (before, after) => $"does not eliminate anyone ({before} -> {after})",
        NobodyLeft = static left => $"leaves nobody standing ({left})",
        NotWhole = "is not an integer",
    };

    public static bool IsValidPlan(int[]? plan, int lobbySize, int stageCount, out string? reason) =>
        s_contract.IsValidPlan(plan, lobbySize, stageCount, out reason);

    /// <inheritdoc cref="PlanContract.Calculate"/>
    public static int[] CalculateWithScript(
        string? scriptSource, IReadOnlyList<string>? levelTypes, int targetWinnerCount, int lobbySize, int stageCount)
    {
        if (levelTypes?.Count != stageCount)
            throw new ArgumentException($"expected {stageCount} level types, got {levelTypes?.Count ?? 0}", nameof(levelTypes));
        return s_contract.Calculate(scriptSource, levelTypes, targetWinnerCount, lobbySize,
            ("TROUBLE_TRAP_LOBBY_SIZE", lobbySize), ("TROUBLE_TRAP_STAGE_COUNT", stageCount));
    }
}
