using Core.LiveOps.Traps;

namespace Core.LiveOps.TowerTrap;

/// <summary>The tower's plan script. Its stages differ in length, so the script declares only the lobby.</summary>
public static class TowerTrapStepPlan
{
    static readonly PlanContract s_contract = new("calculateTowerTrapSteps", "step")
    {
        NobodyDrops = static (before, after) => $"removes nobody ({before} to {after})",
        NobodyLeft = static _ => "leaves nobody",
        NotWhole = "is not a whole number",
    };

    public static bool CanDraw(List<WinnerCountWeight>? table, int lobbySize, int steps) =>
        TrapPlan.UsableRows(table, lobbySize, steps).Count > 0;

    public static bool IsValid(int[]? plan, int lobbySize, int steps, out string? reason) =>
        s_contract.IsValidPlan(plan, lobbySize, steps, out reason);

    /// <inheritdoc cref="PlanContract.Calculate"/>
    public static int[] CalculateWithScript(string? source, string[]? levelTypes, int winnerCount, int lobbySize) =>
        levelTypes is { Length: > 0 }
            ? s_contract.Calculate(source, levelTypes, winnerCount, lobbySize, ("TOWER_TRAP_LOBBY_SIZE", lobbySize))
            : throw new ArgumentException("no level types", nameof(levelTypes));
}
