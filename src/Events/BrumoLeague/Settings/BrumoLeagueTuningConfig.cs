using Core.Shop.Data;
using static Core.LiveOps.BrumoLeague.BrumoLeagueConfig;

namespace Core.LiveOps.BrumoLeague;

/// <summary>The tuning that ships with the game. A tier without a row keeps the defaults.</summary>
public sealed class BrumoLeagueTuningConfig : DataAsset
{
    readonly Dictionary<(BrumoLeagueTier, BrumoLeagueBotBand), BotConfig[]?> m_pools = [];
    string[]? m_cleanNames;

    [Authored] public int UnlockAfterLevel { get; set; } = 300;
    [Authored] public List<LeagueEntry> Leagues { get; set; } = [];
    [Authored] public List<string> BotNames { get; set; } = [];

    /// <summary>As soon as one row has any, tiers without them pay nothing.</summary>
    public bool HasRankRewards => Leagues.Exists(static league => league.RankRewards.Count > 0);

    public bool HasBotNames => GetBotNames().Length > 0;

    public LeagueEntry? Find(BrumoLeagueTier tier) => Leagues.FindLast(league => league.Tier == tier);

    public LeagueSettings GetLeague(BrumoLeagueTier tier) => Find(tier) is not { } row ? GetDefaultLeague(tier)
        : new(row.LobbySize, row.PromoteCount, row.DemoteCount, GetDefaultLeague(tier).BotConfigIndices, row.PromotionThreshold,
            row.DemotionThreshold);

    public ShopReward[][] GetRankRewards(BrumoLeagueTier tier) =>
        [.. (Find(tier)?.RankRewards ?? []).Select(static rank => rank.Rewards.ToArray())];

    public bool HasLeagueBotPool(BrumoLeagueTier tier) =>
        Find(tier) is { } row && row.PromoteBots.Count + row.MidBots.Count + row.DemoteBots.Count > 0;

    public BotConfig[]? GetLeagueBotPool(BrumoLeagueTier tier, BrumoLeagueBotBand band)
    {
        if (m_pools.TryGetValue((tier, band), out var pool)) return pool;
        return m_pools[(tier, band)] = Find(tier) is { } row ? PoolOf(band, row.Select) : null;
    }

    public string[] GetBotNames() => m_cleanNames ??= [.. BotNames.Where(static name => !string.IsNullOrWhiteSpace(name))];

    public sealed class LeagueEntry
    {
        [Authored] public BrumoLeagueTier Tier { get; set; }
        [Authored] public int LobbySize { get; set; } = 30;
        [Authored] public int PromoteCount { get; set; } = 10;
        [Authored] public int DemoteCount { get; set; } = 8;
        [Authored] public int PromotionThreshold { get; set; }
        [Authored] public int DemotionThreshold { get; set; }

        /// <summary>From rank 1 down.</summary>
        [Authored] public List<RankReward> RankRewards { get; set; } = [];

        [Authored] public List<BotEntry> PromoteBots { get; set; } = [];
        [Authored] public List<BotEntry> MidBots { get; set; } = [];
        [Authored] public List<BotEntry> DemoteBots { get; set; } = [];

        public IEnumerable<BotConfig> Select(BrumoLeagueBotBand band) =>
            (band == BrumoLeagueBotBand.Promote ? PromoteBots : band == BrumoLeagueBotBand.Demote ? DemoteBots : MidBots)
            .Select(static bot =>
                new BotConfig([.. bot.Progress], [.. bot.Probability], bot.CooldownMinutes, bot.WarmupMinutes,
                    bot.NightShiftMinutes));
    }

    public sealed class RankReward
    {
        [Authored] public List<ShopReward> Rewards { get; set; } = [];
    }

    public sealed class BotEntry
    {
        [Authored] public List<int> Progress { get; set; } = [];
        [Authored] public List<float> Probability { get; set; } = [];
        [Authored] public int CooldownMinutes { get; set; } = 300;
        [Authored] public int WarmupMinutes { get; set; } = 30;
        [Authored] public int NightShiftMinutes { get; set; }
    }
}
