using Core.Economy;
using Core.Shop.Data;

namespace Core.LiveOps.PowerPlay;

/// <summary>All that is saved of the race. Times are Unix milliseconds, and 0 is none.</summary>
public sealed class PowerPlayState : RoundState
{
    long m_invitations;

    // The window: one local calendar day.
    public string? WindowId { get; set; }
    public int WindowDateKey { get; set; }
    public long WindowStartMs { get; set; }
    public long WindowEndMs { get; set; }
    public int WonSessionCount { get; set; }
    public bool WindowFinished { get; set; }
    public bool CompletedSent { get; set; }

    // The running session.
    public bool SessionActive { get; set; }
    public long SessionStartMs { get; set; }
    public bool JoinedWindow { get; set; }
    public long SessionEndMs { get; set; }
    public int SessionScore { get; set; }
    public long SessionLastScoreMs { get; set; }
    public List<PowerPlayBotState> Bots { get; set; } = [];
    public PowerPlayRaceContent? Race { get; set; }
    public string? RunId { get; set; }
    public int SessionTierIndex { get; set; } = -1;
    public int SessionCount { get; set; }
    public string? JoinBonusGrantId { get; set; }

    // The final board of the last session.
    public List<PowerPlayBoardEntry> ResolveBoard { get; set; } = [];
    public int ResolveRank { get; set; }
    public int ResolveScore { get; set; }

    // The prize of the last won session.
    public bool HasPendingSuccessResult { get; set; }
    public int PendingResultRank { get; set; }
    public int PendingResultScore { get; set; }
    public int PendingResultWonSessionCount { get; set; }
    public bool PendingResultFinishedWindow { get; set; }
    public bool PendingResultTruncatedByWindow { get; set; }
    public string? PendingResultWindowId { get; set; }
    public long PendingResultSessionEndMs { get; set; }
    public bool PendingResultRewardClaimed { get; set; }
    public string? PendingResultRunId { get; set; }
    public string? PendingResultGrantId { get; set; }

    // A settled session that the player hasn't dismissed yet, and the pause after it.
    public bool NeedsResolve { get; set; }
    public bool ResolveWasSuccess { get; set; }
    public bool ResolveFinishedWindow { get; set; }
    public bool ResolvePresented { get; set; }
    public long CooldownEndMs { get; set; }
    public bool CooldownWasSuccess { get; set; }

    public long StartPopupSuppressionEndMs { get; set; }

    // Old saves count the invitations, one for each window, and then those that were shown.
    public long StartPopupSerial { set => m_invitations = value; }
    public long StartPopupShownSerial { set => IntroShown = value >= m_invitations; }

    public bool HasWindow => !string.IsNullOrEmpty(WindowId);

    /// <summary>Prepares a new window. A result that still waits for the player stays.</summary>
    public void Reset()
    {
        ClearSession();
        WindowFinished = false;
        JoinedWindow = false;
        AnalyticsStartSent = false;
        IntroShown = false;
        CompletedSent = false;
        CooldownWasSuccess = false;
        WonSessionCount = 0;
        SessionCount = 0;
        CooldownEndMs = 0;
        JoinBonusGrantId = null;
    }

    public void ClearSession()
    {
        SessionStartMs = 0;
        SessionEndMs = 0;
        SessionLastScoreMs = 0;
        SessionActive = false;
        SessionScore = 0;
        RunId = null;
        SessionTierIndex = -1;
        Bots.Clear();
    }
}

/// <summary>One line of the board. Ranks begin at 1.</summary>
public readonly record struct PowerPlayBoardEntry(string? Name, int Score, bool IsPlayer, int Rank, int IconIndex);

/// <summary>A rival of the running session. Its score isn't stored: it follows from these and the time.</summary>
public sealed class PowerPlayBotState
{
    public string Id { get; init; } = "";
    public string Name { get; init; } = "";
    public int[] Progress { get; init; } = [];
    public float[] Probability { get; init; } = [];
    public int CooldownMinutes { get; init; }
    public int WarmupMinutes { get; init; }
    public int MaxScore { get; init; }
    public int RollSeed { get; init; }
    public int TierIndex { get; init; }
    public int IconIndex { get; init; }
}

/// <summary>The part of the settings that a session keeps for its whole life.</summary>
public sealed class PowerPlayRaceContent
{
    public int ContentVersion { get; init; }
    public int NormalWinPoints { get; init; }
    public int HardWinPoints { get; init; }
    public int SuperHardWinPoints { get; init; }

    /// <summary>From rank 1 down.</summary>
    public IReadOnlyList<PowerPlayRankRewardSnapshot?> RankRewards { get; init; } = [];

    public int PointsForDifficulty(LevelDifficulty difficulty) => difficulty switch
    {
        LevelDifficulty.Hard => HardWinPoints,
        LevelDifficulty.SuperHard => SuperHardWinPoints,
        _ => NormalWinPoints,
    };

    public List<Reward> GetRankReward(int rank) => Reward.ToRewards(RankRewards.ElementAtOrDefault(rank - 1)?.Rewards);
}

/// <summary>What one rank pays. Finishing on a rank that pays nothing loses the session.</summary>
public sealed class PowerPlayRankRewardSnapshot
{
    [Authored] public List<ShopReward> Rewards { get; set; } = [];
}
