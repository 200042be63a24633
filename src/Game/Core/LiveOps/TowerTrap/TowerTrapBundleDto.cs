using System.Text.Json.Serialization;
using Core.LiveOps.Traps;

namespace Core.LiveOps.TowerTrap;

/// <summary>The remote document "tower_trap_config". Whatever it leaves out is the asset's.</summary>
public sealed class TowerTrapBundleDto
{
    [JsonPropertyName("tower_trap_unlock_level")] public int? UnlockLevel { get; set; }
    [JsonPropertyName("tower_trap_stage_pots")] public List<int>? StagePots { get; set; }
    [JsonPropertyName("tower_trap_winner_tables")] public List<List<Row?>?>? WinnerTables { get; set; }
    [JsonPropertyName("tower_trap_version")] public int? Version { get; set; }

    public int? GetStagePot(int stage) => stage >= 0 && stage < StagePots?.Count ? StagePots[stage] : null;

    public List<WinnerCountWeight>? GetWinnerTable(int stage) => WinnerTables?.ElementAtOrDefault(stage)?.OfType<Row>()
        .Where(static row => float.IsFinite(row.Percent))
        .Select(static row => new WinnerCountWeight { WinnerCount = row.Winners, Percent = row.Percent }).ToList();

    public sealed record Row(int Winners, float Percent);
}
