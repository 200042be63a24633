using Core.Shop.Data;

namespace Core.LiveOps.BrumoLeague;

/// <summary>Per-tier settings. Precedence: single settings, remote tuning, asset, defaults.</summary>
public static partial class BrumoLeagueConfig
{
    const int MinLobbySize = 2, MaxLobbySize = 200;

    public static BrumoLeagueTuningConfig? Tuning { get; set; }

    public static string[] BotNames =>
        BrumoLeagueRemoteTuning.GetBotNames() ?? (Tuning != null && Tuning.HasBotNames ? Tuning.GetBotNames() : s_defaultBotNames);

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
    internal static BotConfig[]? PoolOf(
        BrumoLeagueBotBand band, Func<BrumoLeagueBotBand, IEnumerable<BotConfig>> botsOf)
    {
        var bots = botsOf(band).Any() ? botsOf(band) : botsOf(BrumoLeagueBotBand.Mid);
        BotConfig[] pool =
        [
            .. bots.Where(static bot => bot.Progress.Length > 0).Select(static bot =>
                bot with { CooldownMinutes = Math.Max(1, bot.CooldownMinutes), WarmupMinutes = Math.Max(0, bot.WarmupMinutes) }),
        ];
        return pool.Length > 0 ? pool : null;
    }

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
