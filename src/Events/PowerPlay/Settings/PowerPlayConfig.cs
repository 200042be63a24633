namespace Core.LiveOps.PowerPlay;

/// <summary>The race as it ships; a remote document overrides it member by member. What is left out keeps its default.</summary>
public sealed class PowerPlayConfig : DataAsset
{
    [Authored] int? m_startingLevel, m_sessionDurationMinutes, m_sessionCutoffMinutes, m_maxWinCount, m_botCount;
    [Authored] int? m_normalWinPoints, m_hardWinPoints, m_superHardWinPoints;
    [Authored] int? m_successCooldownMinutes, m_failCooldownMinutes, m_startPopupSuppressionMinutes, m_joinInfiniteLivesMinutes;
    [Authored] bool? m_failEndsWindow;
    [Authored] List<string> m_botNames = [];
    [Authored] List<PowerPlayRankRewardSnapshot> m_rankRewards = [];

    /// <summary>The built-in ones score 1, 2 or 3 points at a time, whatever a win brings.</summary>
    [Authored] List<PowerPlayBotTierDto?> m_botTiers = [];

    /// <summary>For trying things out: above 0, a window lasts so long instead of a calendar day.</summary>
    [Authored] public int DebugWindowMinutes { get; set; }

    /// <summary>The version of a remote document that is written from this asset.</summary>
    [Authored] public int? ExportContentVersion { get; set; }

    public PowerPlayBundleDto Document => field ??= BuildBackupDocument(contentVersion: 1);

    public PowerPlayBundleDto BuildBackupDocument(int contentVersion) => new()
    {
        ContentVersion = Math.Max(1, contentVersion),
        UnlockLevel = m_startingLevel,
        SessionDurationMinutes = SessionWithinADay(),
        NormalWinPoints = m_normalWinPoints,
        HardWinPoints = m_hardWinPoints,
        SuperHardWinPoints = m_superHardWinPoints,
        SessionCutoffMinutes = m_sessionCutoffMinutes,
        MaxWinCount = m_maxWinCount,
        FailEndsWindow = m_failEndsWindow,
        SuccessCooldownMinutes = m_successCooldownMinutes,
        FailCooldownMinutes = m_failCooldownMinutes,
        StartPopupSuppressionMinutes = m_startPopupSuppressionMinutes,
        JoinInfiniteLivesMinutes = m_joinInfiniteLivesMinutes,
        BotCount = m_botCount,
        BotNames = m_botNames.Count > 0 ? [.. m_botNames] : null,
        BotTiers = m_botTiers.Count > 0 ? m_botTiers : null,
        RankRewards = m_rankRewards.Count > 0
            ? [.. m_rankRewards.Select(static rank => new PowerPlayRankRewardDto([.. LiveOpsRewardDtos.From(rank.Rewards)]))]
            : null,
    };

    int? SessionWithinADay()
    {
        if (DebugWindowMinutes > 0 || m_sessionDurationMinutes is not > (int)TimeSpan.MinutesPerDay)
            return m_sessionDurationMinutes;
        Log.Warning($"{PowerPlayEventController.LogTag} Session ({m_sessionDurationMinutes}m) is longer than a day — "
            + "every session would be truncated at midnight. Clamping.", this);
        return (int)TimeSpan.MinutesPerDay;
    }
}
