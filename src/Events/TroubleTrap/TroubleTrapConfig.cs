using Core.LiveOps.Traps;
using Foundation.JS;

namespace Core.LiveOps.TroubleTrap;

/// <summary>The shape of a run, its prize and its times. Version 0 of the prize is the asset's own pot and table.</summary>
public sealed class TroubleTrapConfig : DataAsset
{
    public const string ConfigVersionKey =
        "trouble_trap_config_version", DebugConfigVersionKey = "trouble_trap_debug_config_version";

    [Authored] int m_requiredWins = 7, m_lobbySize = 100, m_grandPrizePot = 5000;
    [Authored] JSAsset? m_stagePlanScript;
    [Authored] List<WinnerCountWeight> m_finalWinnerCountWeights = WinnerCountWeight.DefaultFinalWinnerCountWeights();

    /// <summary>Versions 1 and up. Saved runs know theirs by its number, so they are only ever appended.</summary>
    [Authored] List<PrizeConfig> m_configVersions = [];

    [Authored] int m_currentConfigVersion;

    /// <summary>How many are seen to hop and to sink at each step.</summary>
    [Authored] int m_stepSuccessEntryCount = 9, m_stepFailEntryCount = 2;

    [Authored] int m_eventDurationMinutes = 2880, m_joinCutoffMinutes = 120;
    [Authored] int m_startPopupCooldownMinutes = 30, m_lostRejoinCooldownMinutes = 30;
    [Authored] int m_startingLevel = 36;

    public int RequiredWins => Math.Max(1, m_requiredWins);
    public int LobbySize => Math.Max(2, m_lobbySize);
    public int BotCount => LobbySize - 1;
    public int StartingLevel => Math.Max(1, m_startingLevel);
    public int StepSuccessEntryCount => Math.Max(1, m_stepSuccessEntryCount);
    public int StepFailEntryCount => Math.Max(0, m_stepFailEntryCount);
    public long EventDurationMs => ToMs(Math.Max(1, m_eventDurationMinutes));
    public long JoinCutoffMs => ToMs(m_joinCutoffMinutes);
    public long StartPopupCooldownMs => ToMs(m_startPopupCooldownMinutes);
    public long LostRejoinCooldownMs => ToMs(m_lostRejoinCooldownMinutes);
    public string? StagePlanScriptSource => m_stagePlanScript != null ? m_stagePlanScript.Source : null;
    public int ConfigVersionCount => m_configVersions.Count + 1;

    /// <summary>The version for new runs: the developer's choice, the server's, or the asset's.</summary>
    public int CurrentConfigVersion =>
        ResolveConfigVersion(ChosenVersion(DebugConfigVersionKey) ?? ChosenVersion(ConfigVersionKey) ?? m_currentConfigVersion);

    public static List<WinnerCountWeight> Version1FinalWinnerCountWeights() =>
        WinnerCountWeight.BuildWinnerTable(1, 1, 1, 1, 2, 2, 2, 3, 3, 4, 4, 5, 5, 7, 7, 8, 8, 10, 9, 6, 5, 3, 2, 1);

    /// <summary>Repairs the tables; all numbers are clamped where they are read.</summary>
    public override void OnLoaded()
    {
        Repair(m_finalWinnerCountWeights, WinnerCountWeight.DefaultFinalWinnerCountWeights);
        foreach (var version in m_configVersions) Repair(version.FinalWinnerCountWeights, Version1FinalWinnerCountWeights);
    }

    public int ResolveConfigVersion(int version) => Math.Clamp(version, 0, ConfigVersionCount - 1);

    /// <summary>Null for version 0.</summary>
    public PrizeConfig? VersionEntry(int version) => m_configVersions.ElementAtOrDefault(ResolveConfigVersion(version) - 1);

    public int GetGrandPrizePot(int version) => Math.Max(0, VersionEntry(version)?.GrandPrizePot ?? m_grandPrizePot);

    public IReadOnlyList<WinnerCountWeight> GetFinalWinnerCountWeights(int version) =>
        VersionEntry(version)?.FinalWinnerCountWeights ?? m_finalWinnerCountWeights;

    public int RollFinalWinnerCount(double roll01, int version) =>
        TrapPlan.RollFinalWinnerCount(GetFinalWinnerCountWeights(version), roll01, LobbySize, RequiredWins);

    static long ToMs(int minutes) => Math.Max(0, minutes) * TimeSpan.MillisecondsPerMinute;

    static int? ChosenVersion(string key) => Config.Get(key, -1) is >= 0 and var version ? version : null;

    static void Repair(List<WinnerCountWeight> table, Func<List<WinnerCountWeight>> defaults)
    {
        if (table.Count == 0) table.AddRange(defaults());
        foreach (var row in table) (row.WinnerCount, row.Percent) = (Math.Max(1, row.WinnerCount), MathF.Max(0, row.Percent));
    }

    /// <summary>One more version of the prize.</summary>
    public sealed class PrizeConfig
    {
        /// <summary>A note for readers of the file.</summary>
        [Authored] public string? Label { get; set; }

        [Authored] public int GrandPrizePot { get; set; } = 5000;
        [Authored] public List<WinnerCountWeight> FinalWinnerCountWeights { get; set; } = Version1FinalWinnerCountWeights();
    }
}
