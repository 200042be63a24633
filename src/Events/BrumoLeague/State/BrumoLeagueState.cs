using Core.Shop.Data;

namespace Core.LiveOps.BrumoLeague;

/// <summary>All that the league saves: the player's career, the running week, and a result that waits to be shown.</summary>
public sealed class BrumoLeagueState : RoundState
{
    /// <summary>Once a week is settled, this is already the new tier.</summary>
    public BrumoLeagueTier Tier { get; set; }

    public int InactivityDemotions { get; set; }

    /// <summary>The player was away for so long that missed weeks cost no further tiers.</summary>
    public bool Excluded { get; set; }

    public bool EverEnrolled { get; set; }

    /// <summary>The end of a week that the player came too late for; missed weeks are counted from here.</summary>
    public long AwaitingSinceMs { get; set; }

    public string? EventId { get; set; }
    public long StartMs { get; set; }
    public long EndMs { get; set; }
    public int Points { get; set; }
    public bool Participated { get; set; }
    public List<BrumoLeagueBotState> Bots { get; set; } = [];
    public long PlayerLastProgressMs { get; set; }
    public int PlayerTieBreak { get; set; }
    public int LastSimTick { get; set; }
    public long LastSimMs { get; set; }
    public BrumoLeagueLeagueSnapshot? League { get; set; }
    public List<BrumoLeagueRankRewardSnapshot>? RankRewards { get; set; }
    public BrumoLeagueScoringSnapshot? Scoring { get; set; }

    public bool Settled { get; set; }

    /// <summary>0 if the player took no part.</summary>
    public int FinalRank { get; set; }

    public BrumoLeagueTier ResultFromTier { get; set; }
    public BrumoLeagueTier ResultToTier { get; set; }
    public BrumoLeagueOutcome ResultOutcome { get; set; }
    public bool ResultByInactivity { get; set; }

    /// <summary>The week promoted the player and missed weeks demoted them again, so its prize is shown on its own.</summary>
    public bool ResultRewardsFirst { get; set; }

    public int ResultPoints { get; set; }
    public List<ShopReward> PendingRewards { get; set; } = [];
    public BrumoLeagueResultStage ResultStage { get; set; }
    public long ResultPendingSinceMs { get; set; }
    public bool ResultPendingWentOffline { get; set; }

    /// <summary>The player knows the league. <see cref="RoundState.IntroShown"/> is each week's.</summary>
    public bool IntroSeen { get; set; }

    /// <summary>The week whose start the player had seen, in old saves; it follows the present one there.</summary>
    public string? StartSeenEventId { set => IntroShown = value == EventId; }

    public string? PendingRewardsGrantId { get; set; }

    // Reported with the start of the next week.
    public bool UnlockStartPending { get; set; }
    public int UnlockCompletedLevel { get; set; }
    public int MissedWeeksForNextStart { get; set; }
    public int InactivityForNextStart { get; set; }
    public int FromLeagueForNextStart { get; set; } = -1;

    public bool HasLobby => !string.IsNullOrEmpty(EventId);

    public bool HasPendingResult => Settled && ResultStage != BrumoLeagueResultStage.None;

    /// <summary>Moves the player by the rank at the end of a week in which they took part.</summary>
    public void ApplyRank(int rank)
    {
        InactivityDemotions = 0;
        Tier = BrumoLeagueLobby.ResolveZone(this, rank) switch
        {
            BrumoLeagueOutcome.RankUp => BrumoLeagueTiers.Promote(Tier),
            BrumoLeagueOutcome.RankDown => BrumoLeagueTiers.Demote(Tier),
            _ => Tier,
        };
    }

    /// <summary>
    /// Each inactive week costs a tier, until the player is at the bottom or has missed so many in a row that they are excluded.
    /// </summary>
    public void ApplyInactiveWeeks(int count)
    {
        for (int i = 0; i < count && !Excluded; i++)
        {
            Tier = BrumoLeagueTiers.Demote(Tier);
            InactivityDemotions = BrumoLeagueTiers.CanDemote(Tier) ? InactivityDemotions + 1 : 0;
            Excluded = BrumoLeagueTiers.CanDemote(Tier) && InactivityDemotions >= BrumoLeagueConfig.MaxInactivityDemotions;
        }
    }

    /// <summary>Once a week has begun, nothing before it counts any more.</summary>
    public void ForgetWayHere()
    {
        if (Excluded) InactivityDemotions = 0;
        Excluded = false;
        EverEnrolled = true;
        UnlockStartPending = false;
        UnlockCompletedLevel = 0;
        MissedWeeksForNextStart = 0;
        InactivityForNextStart = 0;
        FromLeagueForNextStart = -1;
    }

    public void ClearWeek()
    {
        EventId = null;
        StartMs = 0;
        EndMs = 0;
        LastSimTick = 0;
        LastSimMs = 0;
        Participated = false;
        Points = 0;
        Bots.Clear();
        League = null;
        RankRewards = null;
        Scoring = null;
        PendingRewardsGrantId = null;
        AnalyticsStartSent = false;
        IntroShown = false;
    }

    /// <summary>The two tiers of the last result stay.</summary>
    public void ClearResult()
    {
        Settled = false;
        ResultStage = BrumoLeagueResultStage.None;
        ResultOutcome = BrumoLeagueOutcome.None;
        ResultPendingSinceMs = 0;
        ResultPendingWentOffline = false;
        ResultPoints = 0;
        FinalRank = 0;
        ResultByInactivity = false;
        ResultRewardsFirst = false;
        UntoldResult = null;
    }
}

/// <summary>The lobby's settings as they were when the week began.</summary>
public sealed class BrumoLeagueLeagueSnapshot
{
    public int LobbySize { get; set; }
    public int PromoteCount { get; set; }
    public int DemoteCount { get; set; }
    public int SimTickMinutes { get; set; }
    public int PromotionThreshold { get; set; }
    public int DemotionThreshold { get; set; }
}

/// <summary>What one rank paid when the week began.</summary>
public sealed class BrumoLeagueRankRewardSnapshot
{
    public List<ShopReward> Rewards { get; set; } = [];
}

/// <summary>What wins were worth when the week began.</summary>
public sealed class BrumoLeagueScoringSnapshot
{
    public int PointsPerWin { get; set; }
    public bool MultiplierEnabled { get; set; }

    /// <summary>By the level's difficulty.</summary>
    public List<int> Multipliers { get; set; } = [];
}
