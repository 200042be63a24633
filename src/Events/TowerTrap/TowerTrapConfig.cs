using System.Text.Json.Serialization;
using Core.LiveOps.Traps;
using Foundation.JS;

namespace Core.LiveOps.TowerTrap;

/// <summary>The tower's stages and times. A remote document can change pots, winner tables and the unlock level.</summary>
public sealed class TowerTrapConfig : DataAsset
{
    [Authored]
    List<StageConfig> m_stages =
    [
        new() { RequiredWins = 7 },
        new() { RequiredWins = 12, GrandPrizePot = 2000 },
        new() { RequiredWins = 20, GrandPrizePot = 4000 },
    ];
    [Authored] int m_lobbySize = 100, m_dailyResetHourUtc = 8, m_startingLevel = 111;
    [Authored] int m_lostRetryCooldownMinutes = 30, m_startPopupCooldownMinutes = 30;
    [Authored] JSAsset? m_stepPlanScript;
    [Authored] bool m_enabled = true;

    public static LiveOpsDocument<TowerTrapBundleDto> Bundle { get; } = new("tower_trap_config", "[TowerTrap]");
    public static bool? RemoteEnabled => Config.TryGet("tower_trap_enabled", out bool isOn) ? isOn : null;
    public static int ConfigVersion => Bundle.Doc?.Version ?? 1;

    public bool Enabled => RemoteEnabled ?? m_enabled;
    public int StartingLevel => Math.Max(1, Bundle.Doc?.UnlockLevel ?? m_startingLevel);
    public int StageCount => m_stages.Count;
    public int LobbySize => Math.Max(2, m_lobbySize);
    public int DailyResetHourUtc => Math.Clamp(m_dailyResetHourUtc, 0, 23);
    public long LostRetryCooldownMs => Math.Max(0, m_lostRetryCooldownMinutes) * TimeSpan.MillisecondsPerMinute;
    public long StartPopupCooldownMs => Math.Max(0, m_startPopupCooldownMinutes) * TimeSpan.MillisecondsPerMinute;
    public string? StepPlanScriptSource => m_stepPlanScript != null ? m_stepPlanScript.Source : null;

    public StageConfig? GetStage(int stage) => stage >= 0 && stage < m_stages.Count ? m_stages[stage] : null;

    public int GetRequiredWins(int stage) => Math.Max(1, GetStage(stage)?.RequiredWins ?? 1);

    public int GetGrandPrizePot(int stage) =>
        GetStage(stage) is { } own ? Math.Max(0, Bundle.Doc?.GetStagePot(stage) ?? own.GrandPrizePot) : 0;

    public bool HasRemoteTable(int stage) =>
        TowerTrapStepPlan.CanDraw(Bundle.Doc?.GetWinnerTable(stage), LobbySize, GetRequiredWins(stage));

    public int RollWinnerCount(int stage, double roll01) => TrapPlan.RollFinalWinnerCount(
        HasRemoteTable(stage) ? Bundle.Doc!.GetWinnerTable(stage) : GetStage(stage)?.WinnerTable,
        roll01, LobbySize, GetRequiredWins(stage));

    public sealed class StageConfig
    {
        [Authored] public int RequiredWins { get; set; } = 5;
        [Authored] public int GrandPrizePot { get; set; } = 1000;
        [Authored] public List<WinnerCountWeight> WinnerTable { get; set; } = WinnerCountWeight.DefaultFinalWinnerCountWeights();
    }
}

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
