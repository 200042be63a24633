using System.Text.Json;
using Core.Shop.Data;
using static Core.LiveOps.BrumoLeague.BrumoLeagueConfig;

namespace Core.LiveOps.BrumoLeague;

/// <summary>The tiers' tunings and the bots' names, which the remote document holds as texts. Each text is parsed once.</summary>
public static class BrumoLeagueRemoteTuning
{
    static readonly Dictionary<BrumoLeagueTier, Entry> s_entries = [];
    static (string Raw, string[]? Names) s_botNames = ("", null);

    public static string Key(BrumoLeagueTier tier) => "brumo_league_tuning_" + BrumoLeagueTiers.Id(tier);

    public static LeagueSettings ApplyLeague(BrumoLeagueTier tier, LeagueSettings settings) =>
        GetEntry(tier).Doc is not { } doc ? settings
        : new(doc.LobbySize ?? settings.LobbySize, doc.Promote ?? settings.PromoteCount, doc.Demote ?? settings.DemoteCount,
            settings.BotConfigIndices, doc.PromoteAt ?? settings.PromotionThreshold, doc.DemoteAt ?? settings.DemotionThreshold);

    /// <summary>From rank 1 down; null if the tuning names none.</summary>
    public static ShopReward[][]? GetRankRewards(BrumoLeagueTier tier)
    {
        var entry = GetEntry(tier);
        if (entry.Doc?.RankRewards is not { Count: > 0 } table) return null;
        return entry.Rewards ??= [.. table.Select(static row => CopyRewards(row).ToArray())];
    }

    public static bool HasBots(BrumoLeagueTier tier) =>
        GetEntry(tier).Doc is { } doc && doc.PromoteBots.Count + doc.MidBots.Count + doc.DemoteBots.Count > 0;

    public static BotConfig[]? GetBotPool(BrumoLeagueTier tier, BrumoLeagueBotBand band)
    {
        var entry = GetEntry(tier);
        if (entry.Doc == null) return null;
        return entry.Bots.TryGetValue(band, out var pool) ? pool : entry.Bots[band] = PoolOf(band, entry.Doc.Select);
    }

    public static string[]? GetBotNames()
    {
        string raw = BrumoLeagueBundle.Doc?.BotNames ?? "";
        if (raw == s_botNames.Raw) return s_botNames.Names;

        string[] names =
            [.. (Read<string[]>(raw, "brumo_league_bot_names") ?? []).Where(static name => !string.IsNullOrWhiteSpace(name))];
        s_botNames = (raw, names.Length > 0 ? names : null);
        return s_botNames.Names;
    }

    static Entry GetEntry(BrumoLeagueTier tier)
    {
        string raw = BrumoLeagueBundle.Doc?.Tuning(tier) ?? "";
        if (s_entries.TryGetValue(tier, out var entry) && entry.Raw == raw) return entry;
        return s_entries[tier] = new Entry(raw, Read<LeagueDto>(raw, Key(tier)));
    }

    static T? Read<T>(string raw, string key) where T : class
    {
        try { return raw.Length > 0 ? LenientJson.Read<T>(PackedJson.Decode(raw, BrumoLeagueService.LogTag)) : null; }
        catch (JsonException exception)
        {
            Log.Warning($"{BrumoLeagueService.LogTag} Failed to parse {key}: {exception.Message}");
            return null;
        }
    }

    public sealed class LeagueDto
    {
        public int? LobbySize { get; set; }
        public int? Promote { get; set; }
        public int? Demote { get; set; }
        public int? PromoteAt { get; set; }
        public int? DemoteAt { get; set; }
        public List<List<ShopReward?>?> RankRewards { get; set; } = [];
        public List<BotDto?> PromoteBots { get; set; } = [];
        public List<BotDto?> MidBots { get; set; } = [];
        public List<BotDto?> DemoteBots { get; set; } = [];

        public IEnumerable<BotConfig> Select(BrumoLeagueBotBand band) =>
            (band == BrumoLeagueBotBand.Promote ? PromoteBots : band == BrumoLeagueBotBand.Demote ? DemoteBots : MidBots)
            .Select(static bot => (bot ?? new()).ToConfig());
    }

    public sealed class BotDto
    {
        public int[] Progress { get; set; } = [];
        public float[] Weights { get; set; } = [];
        public int CooldownMinutes { get; set; }
        public int WarmupMinutes { get; set; }
        public int NightShiftMinutes { get; set; }

        public BotConfig ToConfig() => new(Progress, Weights, CooldownMinutes, WarmupMinutes, NightShiftMinutes);
    }

    sealed record Entry(string Raw, LeagueDto? Doc)
    {
        public Dictionary<BrumoLeagueBotBand, BotConfig[]?> Bots { get; } = [];

        public ShopReward[][]? Rewards { get; set; }
    }
}

/// <summary>The league's remote document.</summary>
public static class BrumoLeagueBundle
{
    static readonly LiveOpsDocument<BrumoLeagueBundleDto> s_document = new("brumo_league_config", BrumoLeagueService.LogTag);

    public static BrumoLeagueBundleDto? Doc => s_document.Doc;

    public static BrumoLeagueBundleDto? Parse(string? raw) => s_document.Parse(raw);
}
