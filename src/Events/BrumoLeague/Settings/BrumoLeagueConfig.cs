using Core.Shop.Data;

namespace Core.LiveOps.BrumoLeague;

/// <summary>
/// The league's settings, read afresh each time. For a tier, single settings go before the remote tuning, that before the asset,
/// and that before the defaults.
/// </summary>
public static class BrumoLeagueConfig
{
    const int MinLobbySize = 2, MaxLobbySize = 200;

    static readonly int[] s_defaultMultipliers = [1, 3, 5];

    static readonly LeagueSettings[] s_defaultLeagues =
    [
        new(30, 10, 8, [0, 1, 2, 3]),
        new(30, 10, 8, [1, 2, 3, 4]),
        new(30, 8, 8, [2, 3, 4, 5]),
        new(25, 8, 8, [3, 4, 5, 6]),
        new(25, 6, 8, [4, 5, 6, 7]),
        new(20, 5, 8, [5, 6, 7, 8]),
        new(20, 4, 8, [6, 7, 8, 9]),
        new(15, 3, 6, [7, 8, 9, 10, 11]),
    ];

    /// <summary>By tier and rank.</summary>
    static readonly int[][] s_defaultCoins =
    [
        [300, 200, 150, 100, 100, 75, 75, 50, 50, 50],
        [500, 350, 250, 175, 175, 125, 125, 90, 90, 90],
        [800, 550, 400, 275, 275, 200, 200, 140, 140, 140],
        [1200, 850, 600, 425, 425, 300, 300, 210, 210, 210],
        [1800, 1250, 900, 625, 625, 450, 450, 320, 320, 320],
        [2600, 1800, 1300, 900, 900, 650, 650, 460, 460, 460],
        [3800, 2600, 1900, 1300, 1300, 950, 950, 670, 670, 670],
        [5500, 3800, 2700, 1900, 1900, 1400, 1400, 1000, 1000, 1000],
    ];

    /// <summary>From the weakest to the strongest.</summary>
    static readonly BotConfig[] s_defaultBots =
    [
        new([0, 1, 2], [.45f, .35f, .20f], 600, 240),
        new([0, 1, 2], [.35f, .40f, .25f], 540, 180),
        new([0, 1, 2, 3], [.30f, .35f, .25f, .10f], 480, 120),
        new([0, 1, 2, 3], [.25f, .30f, .30f, .15f], 420, 90),
        new([0, 1, 2, 3, 4], [.20f, .28f, .30f, .15f, .07f], 380, 60),
        new([0, 1, 2, 3, 4], [.18f, .25f, .30f, .19f, .08f], 340, 45),
        new([0, 1, 2, 3, 4, 6], [.15f, .22f, .28f, .20f, .10f, .05f], 300, 30),
        new([0, 1, 2, 3, 4, 6], [.12f, .20f, .28f, .22f, .12f, .06f], 270, 20),
        new([0, 1, 2, 3, 4, 6], [.10f, .18f, .27f, .24f, .14f, .07f], 240, 15),
        new([0, 2, 3, 4, 6, 8], [.10f, .20f, .26f, .24f, .14f, .06f], 220, 10),
        new([0, 2, 3, 4, 6, 8], [.08f, .18f, .26f, .26f, .15f, .07f], 200, 5),
        new([0, 2, 4, 6, 8, 10], [.08f, .17f, .25f, .26f, .16f, .08f], 180, 0),
    ];

    static readonly string[] s_defaultBotNames =
    [
        "BrumoKing", "BallBlitz", "TableTitan", "CannonCat", "RicochetRay", "PinFall", "BrickBuster", "SandyShot", "TumbleTom",
        "CoralQueen", "PierPirate", "JarJuggler", "WobbleWiz", "SaltySam", "TinCanTina", "DuneDash", "GullGunner", "ShellShock",
        "KelpKid", "CrateCrush", "SunnySofia", "ToppleTess", "MarinaMia", "BuoyBen", "LuckyLeyla", "SplashOtto", "CrabbyCarl",
        "DriftDeniz", "PebblePia", "WaveWendy", "BoomBruno", "StackAttack", "FlipFlopFin", "CocoNina", "AnchorAli", "TideTurner",
        "PlankPaula", "BreezyBo", "HarborHugo", "OllieOyster", "LobLola", "KnockNoah", "SurfSelin", "DominoDan", "PearlDiver",
        "MangoMax", "ClatterCleo", "JollyJetty", "ReefRosa", "BankShot", "IcePopIvy", "SkipperKai", "TeeterTed", "StarfishSue",
        "BucketBea",
    ];

    public static bool Enabled => BrumoLeagueFeature.Enabled;

    public static int UnlockAfterLevel => Doc?.UnlockAfterLevel ?? (Tuning != null ? Tuning.UnlockAfterLevel : 300);

    public static int UnlockLevel => int.CreateSaturating(UnlockAfterLevel + 1L);

    public static bool AutoEnroll => Config.Get("brumo_league_auto_enroll", true);

    public static int PointsPerWin => Math.Max(0, Config.Get("brumo_league_points_per_win", 1));

    public static bool DifficultyMultiplierEnabled => Doc?.DifficultyMultiplierEnabled ?? true;

    /// <summary>A week with less time left isn't joined.</summary>
    public static int MinRemainingMinutes => Math.Max(0, Doc?.MinRemainingMinutes ?? 1440);

    public static long MinRemainingMs => MinRemainingMinutes * TimeSpan.MillisecondsPerMinute;

    public static int MaxInactivityDemotions => Math.Max(0, Doc?.MaxInactivityDemotions ?? 2);

    /// <summary>A result that waits so long is paid without being shown; 0 for never.</summary>
    public static int MaxPendingResultWeeks => Math.Max(0, Config.Get("brumo_league_max_pending_result_weeks", 1));

    public static int MaxCatchUpWeeks => Math.Clamp(Config.Get("brumo_league_max_catchup_weeks", 520), 1, 5200);

    public static int SimTickMinutes => ClampTick(Doc?.SimTickMinutes ?? 5);

    public static int MaxPoints => Math.Max(1, Config.Get("brumo_league_max_points", 1_000_000));

    public static bool ScreenOpenCountsAsActivity => Config.Get("brumo_league_screen_open_counts_as_activity", true);

    public static int StartDay => Math.Clamp(Doc?.StartDay ?? (int)DayOfWeek.Monday, 0, 6);

    public static int StartHour => Math.Clamp(Doc?.StartHour ?? 8, 0, 23);

    public static int StartMinute => Math.Clamp(Doc?.StartMinute ?? 0, 0, 59);

    public static int EndDay => Math.Clamp(Doc?.EndDay ?? (int)DayOfWeek.Monday, 0, 6);

    public static int EndHour => Math.Clamp(Doc?.EndHour ?? 8, 0, 23);

    public static int EndMinute => Math.Clamp(Doc?.EndMinute ?? 0, 0, 59);

    public static bool UseDebugDuration => Config.Get("brumo_league_debug_duration", false);

    public static int DebugDurationMinutes => Math.Max(1, Config.Get("brumo_league_debug_duration_minutes", 5));

    /// <summary>Changes whenever <see cref="GetSchedule"/> may give another schedule.</summary>
    public static (BrumoLeagueBundleDto? Doc, int DebugMinutes) ScheduleSource =>
        (Doc, UseDebugDuration ? DebugDurationMinutes : 0);

    public static BrumoLeagueTuningConfig? Tuning { get; set; }

    public static string[] BotNames =>
        BrumoLeagueRemoteTuning.GetBotNames() ?? (Tuning != null && Tuning.HasBotNames ? Tuning.GetBotNames() : s_defaultBotNames);

    static BrumoLeagueBundleDto? Doc => BrumoLeagueBundle.Doc;

    public static int ClampTick(int minutes) => Math.Clamp(minutes, 1, 60);

    public static List<int> GetDifficultyMultipliers() =>
        [.. s_defaultMultipliers.Select(static (fallback, index) => Doc?.DifficultyMultiplier(index) ?? fallback)];

    public static int PointsForWin(int difficulty) => PointsForWin(null, difficulty);

    /// <param name="snapshot">If null, the current settings are used.</param>
    public static int PointsForWin(BrumoLeagueScoringSnapshot? snapshot, int difficulty)
    {
        snapshot ??= CaptureScoringSnapshot();
        int points = Math.Max(0, snapshot.PointsPerWin);
        if (!snapshot.MultiplierEnabled) return points;

        var multipliers = snapshot.Multipliers.Count > 0 ? snapshot.Multipliers : GetDifficultyMultipliers();
        return int.CreateSaturating((long)points * Math.Max(0, multipliers[Math.Clamp(difficulty, 0, multipliers.Count - 1)]));
    }

    public static BrumoLeagueScoringSnapshot CaptureScoringSnapshot() => new()
    {
        PointsPerWin = PointsPerWin,
        MultiplierEnabled = DifficultyMultiplierEnabled,
        Multipliers = GetDifficultyMultipliers(),
    };

    public static IProgressOfferSchedule GetSchedule() => UseDebugDuration
        ? new FixedPeriodSchedule(DebugDurationMinutes * TimeSpan.MillisecondsPerMinute, cooldownMs: 0)
        : new WeeklyWindowSchedule(
            (DayOfWeek)StartDay, new TimeSpan(StartHour, StartMinute, 0), (DayOfWeek)EndDay, new TimeSpan(EndHour, EndMinute, 0));

    public static LeagueSettings GetDefaultLeague(BrumoLeagueTier tier) => s_defaultLeagues[(int)BrumoLeagueTiers.Clamp((int)tier)];

    public static LeagueSettings GetLeague(BrumoLeagueTier tier)
    {
        var league = BrumoLeagueRemoteTuning.ApplyLeague(tier, Tuning != null ? Tuning.GetLeague(tier) : GetDefaultLeague(tier));
        string prefix = "brumo_league_" + BrumoLeagueTiers.Id(tier);
        int size = Math.Clamp(Config.Get(prefix + "_lobby_size", league.LobbySize), MinLobbySize, MaxLobbySize);
        int promote = Math.Clamp(Config.Get(prefix + "_promote", league.PromoteCount), 0, size);
        int demote = Math.Clamp(Config.Get(prefix + "_demote", league.DemoteCount), 0, size - promote);
        return new(size, promote, demote, league.BotConfigIndices,
            Math.Max(0, Config.Get(prefix + "_promote_at", league.PromotionThreshold)),
            Math.Max(0, Config.Get(prefix + "_demote_at", league.DemotionThreshold)));
    }

    public static int GetRankRewardCount(BrumoLeagueTier tier) => RankRewardsOf(tier).Length;

    public static ShopReward[] GetRankReward(BrumoLeagueTier tier, int rank) =>
        RankRewardsOf(tier).ElementAtOrDefault(rank - 1) ?? [];

    /// <param name="snapshot">If null, the current settings are used.</param>
    public static ShopReward[] GetRankReward(List<BrumoLeagueRankRewardSnapshot>? snapshot, BrumoLeagueTier tier, int rank) =>
        snapshot == null ? GetRankReward(tier, rank) : [.. CopyRewards(snapshot.ElementAtOrDefault(rank - 1)?.Rewards)];

    public static ShopReward Coin(long amount) => new() { Type = GameResourceType.Coin, Amount = amount };

    public static List<ShopReward> CopyRewards(IEnumerable<ShopReward?>? source) => LiveOpsRewardDtos.Copy(source);

    public static List<BrumoLeagueRankRewardSnapshot> CaptureRankRewardSnapshot(BrumoLeagueTier tier) =>
        [.. RankRewardsOf(tier).Select(static rewards => new BrumoLeagueRankRewardSnapshot { Rewards = CopyRewards(rewards) })];

    public static BrumoLeagueLeagueSnapshot CaptureLeagueSnapshot(BrumoLeagueTier tier)
    {
        var league = GetLeague(tier);
        return new()
        {
            LobbySize = league.LobbySize,
            PromoteCount = league.PromoteCount,
            DemoteCount = league.DemoteCount,
            SimTickMinutes = SimTickMinutes,
            PromotionThreshold = league.PromotionThreshold,
            DemotionThreshold = league.DemotionThreshold,
        };
    }

    public static bool HasLeagueBotPool(BrumoLeagueTier tier) =>
        BrumoLeagueRemoteTuning.HasBots(tier) || (Tuning != null && Tuning.HasLeagueBotPool(tier));

    /// <summary>Never empty.</summary>
    public static BotConfig[] GetBotPool(BrumoLeagueTier tier, BrumoLeagueBotBand band) =>
        BrumoLeagueRemoteTuning.GetBotPool(tier, band)
        ?? (Tuning != null ? Tuning.GetLeagueBotPool(tier, band) : null) ?? s_defaultBots;

    public static BotConfig GetBotConfig(BrumoLeagueTier tier, BrumoLeagueBotBand band, int poolIndex) =>
        Wrapped(GetBotPool(tier, band), poolIndex);

    public static int GetBotPoolIndexForSlot(BrumoLeagueTier tier, int slot) =>
        Wrapped(GetDefaultLeague(tier).BotConfigIndices, slot);

    /// <summary>A band without bots of its own takes those of the middle; bots without moves are left out.</summary>
    /// <returns>Null if no bot is left.</returns>
    internal static BotConfig[]? PoolOf(BrumoLeagueBotBand band, Func<BrumoLeagueBotBand, IEnumerable<BotConfig>> botsOf)
    {
        var bots = botsOf(band).Any() ? botsOf(band) : botsOf(BrumoLeagueBotBand.Mid);
        BotConfig[] pool =
        [
            .. bots.Where(static bot => bot.Progress.Length > 0).Select(static bot =>
                bot with { CooldownMinutes = Math.Max(1, bot.CooldownMinutes), WarmupMinutes = Math.Max(0, bot.WarmupMinutes) }),
        ];
        return pool.Length > 0 ? pool : null;
    }

    static ShopReward[][] DefaultRankRewards(BrumoLeagueTier tier) =>
        [.. s_defaultCoins[(int)BrumoLeagueTiers.Clamp((int)tier)].Select(static coins => new[] { Coin(coins) })];

    static ShopReward[][] RankRewardsOf(BrumoLeagueTier tier) =>
        BrumoLeagueRemoteTuning.GetRankRewards(tier)
        ?? (Tuning != null && Tuning.HasRankRewards ? Tuning.GetRankRewards(tier) : DefaultRankRewards(tier));

    static T Wrapped<T>(T[] items, int index) => items[(index % items.Length + items.Length) % items.Length];

    /// <param name="LobbySize">Including the player.</param>
    /// <param name="BotConfigIndices">The pool entries that the lobby's slots take in turn, unless a pool is sampled.</param>
    /// <param name="PromotionThreshold">Points that make promotion certain; 0 for none.</param>
    /// <param name="DemotionThreshold">Points that the bots outside the demotion zone are pushed to; 0 for none.</param>
    public readonly record struct LeagueSettings(
        int LobbySize, int PromoteCount, int DemoteCount, int[] BotConfigIndices,
        int PromotionThreshold = 0, int DemotionThreshold = 0);

    /// <summary>How a bot plays.</summary>
    /// <param name="Progress">The points that a move may bring.</param>
    /// <param name="Probability">The weight of each.</param>
    /// <param name="NightShiftMinutes">It sleeps so long at the end of each day, counted from the week's start.</param>
    public readonly record struct BotConfig(
        int[] Progress, float[] Probability, int CooldownMinutes, int WarmupMinutes, int NightShiftMinutes = 0)
    {
        public int NightShiftMinutes { get; } = Math.Clamp(NightShiftMinutes, 0, (int)TimeSpan.MinutesPerDay - 1);

        public bool IsValid => Progress is { Length: > 0 } && Probability is { Length: > 0 };
    }
}
