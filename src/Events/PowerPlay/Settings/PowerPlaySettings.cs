using System.Text.Json.Serialization;
using static Core.LiveOps.PowerPlay.PowerPlayBotTable;

namespace Core.LiveOps.PowerPlay;

/// <summary>The tuning of the race: an accepted remote document over the shipped asset over the defaults.</summary>
public sealed class PowerPlaySettings : LiveOpsSettings
{
    const int DefaultBotCount = 4;

    PowerPlaySettings(PowerPlayBundleDto? remote, PowerPlayBundleDto? local)
    {
        ContentVersion = Number(static doc => doc.ContentVersion, 1, least: 1);
        UnlockLevel = Number(static doc => doc.UnlockLevel, 20, least: 1);
        SessionDurationMinutes = Number(static doc => doc.SessionDurationMinutes, 120, least: 1);
        SessionCutoffMinutes = Number(static doc => doc.SessionCutoffMinutes, 0);
        MaxWinCount = Number(static doc => doc.MaxWinCount, 2, least: 1);
        SuccessCooldownMinutes = Number(static doc => doc.SuccessCooldownMinutes, 60);
        FailCooldownMinutes = Number(static doc => doc.FailCooldownMinutes, 30);
        StartPopupSuppressionMinutes = Number(static doc => doc.StartPopupSuppressionMinutes, 30);
        JoinInfiniteLivesMinutes = Number(static doc => doc.JoinInfiniteLivesMinutes, 60);
        BotCount = Number(static doc => doc.BotCount, DefaultBotCount);
        FailEndsWindow = remote?.FailEndsWindow ?? local?.FailEndsWindow ?? true;
        StartsAtAppOpen = remote?.StartsAtAppOpen ?? local?.StartsAtAppOpen ?? true;
        BotNames = (remote?.BotNames ?? local?.BotNames) is { } names
            ? [.. names.OfType<string>().Where(static name => !string.IsNullOrWhiteSpace(name))] : DefaultBotNames;
        BotTiers = (remote?.BotTiers ?? local?.BotTiers) is { } tiers ? [.. ToTiers(tiers)] : Tiers;
        BotTierSource = remote?.BotTiers != null ? LiveOpsConfigSource.Remote
            : local?.BotTiers != null ? LiveOpsConfigSource.Asset : LiveOpsConfigSource.Defaults;
        Source = remote?.RankRewards != null ? LiveOpsConfigSource.Remote
            : local?.RankRewards is { Count: > 0 } ? LiveOpsConfigSource.Asset : LiveOpsConfigSource.Defaults;
        Race = new PowerPlayRaceContent
        {
            ContentVersion = ContentVersion,
            NormalWinPoints = Number(static doc => doc.NormalWinPoints, 1),
            HardWinPoints = Number(static doc => doc.HardWinPoints, 3),
            SuperHardWinPoints = Number(static doc => doc.SuperHardWinPoints, 5),
            RankRewards =
            [
                .. (remote?.RankRewards ?? local?.RankRewards ?? [])
                    .Select(static rank =>
                        new PowerPlayRankRewardSnapshot { Rewards = LiveOpsRewardDtos.ToShopRewards(rank?.Rewards) }),
            ],
        };

        int Number(Func<PowerPlayBundleDto, int?> member, int byDefault, int least = 0) =>
            Math.Max(least, (remote != null ? member(remote) : null) ?? (local != null ? member(local) : null) ?? byDefault);
    }

    public static IReadOnlyList<string> DefaultBotNames { get; } =
    [
        "SolarFlare", "ThunderPaw", "CometTail", "RocketRex", "PlasmaPete", "GadgetGus", "DuneDaisy", "SandySpin",
        "TurboTess", "NitroNico", "ZippyZoe", "SkidSam", "PistonPia", "BreezyBo", "DashDeniz", "CoralKid", "WheelieWil",
        "MotoMina", "GullGlider", "PedalPaz", "RevRosa", "SprocketSu", "TideRider", "VroomVera", "AxleAda", "BumperBen",
        "CruiserCem", "DriftDora", "FlashFinn", "GearGia", "HubcapHal", "IndyIvy", "KartKaya", "LapLeo", "MilesMae",
        "NimbleNed", "OctaneOz", "PitStopPip", "QuickQuin", "RallyRui", "SparkSena", "TorqueTom", "UTurnUma", "WaveWanda",
        "YoYoYara", "ZoomZeki", "HaloHopper", "JoltJuniper",
    ];

    public int UnlockLevel { get; }

    public int SessionDurationMinutes { get; }

    /// <summary>No session starts within this many minutes of the end of a day.</summary>
    public int SessionCutoffMinutes { get; }

    /// <summary>Won sessions a day.</summary>
    public int MaxWinCount { get; }

    public bool FailEndsWindow { get; }

    /// <summary>Has no effect: a day opens after the first level of a launch.</summary>
    public bool StartsAtAppOpen { get; }

    public int SuccessCooldownMinutes { get; }

    public int FailCooldownMinutes { get; }

    public int StartPopupSuppressionMinutes { get; }

    public int JoinInfiniteLivesMinutes { get; }

    public int BotCount { get; }

    public IReadOnlyList<string> BotNames { get; }

    public IReadOnlyList<BotTier> BotTiers { get; }

    public LiveOpsConfigSource BotTierSource { get; }

    /// <summary>Points and prizes. A session keeps the one that it started with.</summary>
    public PowerPlayRaceContent Race { get; }

    public static PowerPlaySettings Resolve(PowerPlayBundleDto? remote, PowerPlayBundleDto? local)
    {
        List<string> problems = [];
        if (remote != null) Validate(remote, problems);
        return new(problems.Count == 0 ? remote : null, local) { RejectionProblems = problems };
    }

    /// <summary>One problem rejects the whole document; warnings are about values that are repaired or merely odd.</summary>
    public static void Validate(PowerPlayBundleDto doc, List<string> problems, List<string>? warnings = null)
    {
        warnings?.AddRange(FindWarnings(doc));
        AtLeast(problems, "content version", doc.ContentVersion, 1);
        AtLeast(problems, "session duration", doc.SessionDurationMinutes, 1, " minutes");
        if (doc.SessionDurationMinutes > TimeSpan.MinutesPerDay)
        {
            problems.Add($"session duration {doc.SessionDurationMinutes} minutes is longer than a day — every session would be "
                + "truncated at midnight");
        }

        AtLeast(problems, "session cutoff", doc.SessionCutoffMinutes, 0, " minutes");
        if (doc.SessionCutoffMinutes >= TimeSpan.MinutesPerDay)
        {
            problems.Add($"session cutoff {doc.SessionCutoffMinutes} minutes is a day or more — every window would close the "
                + "moment it opened");
        }

        foreach (var (label, points) in WinPointsOf(doc)) AtLeast(problems, $"{label} win points", points, 0);
        if (doc is { NormalWinPoints: <= 0, HardWinPoints: <= 0, SuperHardWinPoints: <= 0 })
            problems.Add("every difficulty's win points are 0 — no level win would score");
        AtLeast(problems, "max win count", doc.MaxWinCount, 1);
        AtLeast(problems, "success cooldown", doc.SuccessCooldownMinutes, 0, " minutes");
        AtLeast(problems, "fail cooldown", doc.FailCooldownMinutes, 0, " minutes");
        AtLeast(problems, "start popup suppression", doc.StartPopupSuppressionMinutes, 0, " minutes");
        AtLeast(problems, "join infinite lives", doc.JoinInfiniteLivesMinutes, 0, " minutes");
        ValidateRivals(doc, problems);
        if (doc.RankRewards == null) return;

        foreach (var (index, rank) in doc.RankRewards.Index())
            LiveOpsRewardDtos.Validate(rank?.Rewards, $"rank {index + 1}", problems, allowEmpty: true);
        if (!doc.RankRewards.Exists(static rank => rank?.Rewards is { Count: > 0 }))
            problems.Add("no rank pays anything — every session would settle as a failure");
    }

    static IEnumerable<BotTier> ToTiers(List<PowerPlayBotTierDto?> tiers)
    {
        int nextMin = 1;
        foreach (var tier in tiers.OfType<PowerPlayBotTierDto>())
        {
            int max = tier.MaxLevel ?? int.MaxValue;
            var bots = (tier.Bots ?? []).OfType<PowerPlayBotDto>().Select(static bot =>
                new BotConfig(bot.Progress ?? [], bot.Probability ?? [], bot.CooldownMinutes ?? 0, bot.WarmupMinutes ?? 0));
            yield return new BotTier(tier.MinLevel ?? nextMin, max, tier.MaxScore ?? 0, [.. bots]);
            nextMin = int.CreateSaturating(max + 1L);
        }
    }

    static (string Label, int? Points)[] WinPointsOf(PowerPlayBundleDto doc) =>
        [("normal", doc.NormalWinPoints), ("hard", doc.HardWinPoints), ("super hard", doc.SuperHardWinPoints)];

    static int SmallestTierOf(PowerPlayBundleDto doc) => doc.BotTiers == null
        ? SmallestTierSize(Tiers, DefaultBotCount)
        : doc.BotTiers.OfType<PowerPlayBotTierDto>().Select(static tier => tier.Bots?.Count ?? 0).DefaultIfEmpty().Min();

    static void ValidateRivals(PowerPlayBundleDto doc, List<string> problems)
    {
        int smallest = SmallestTierOf(doc);
        if (doc.BotCount < 1 || doc.BotCount > smallest)
            problems.Add($"bot count {doc.BotCount} — must be 1..{smallest} (the rivals the smallest bot tier holds)");
        if (doc.BotTiers != null) ValidateTiers(doc.BotTiers, problems);
        foreach (var (index, name) in (doc.BotNames ?? []).Index())
        {
            if (string.IsNullOrWhiteSpace(name)) problems.Add($"bot name {index} is blank");
        }
    }

    static void ValidateTiers(List<PowerPlayBotTierDto?> tiers, List<string> problems)
    {
        if (tiers.Count == 0)
            problems.Add("bot tiers are empty — no rivals could be fielded (omit the key to race the build's tiers)");
        int? previousMax = null;
        foreach (var (index, tier) in tiers.Index())
        {
            string label = $"bot tier {index + 1}";
            if (tier == null)
            {
                problems.Add($"{label} is null");
                continue;
            }

            if (tier.MaxLevel == null && index < tiers.Count - 1)
                problems.Add($"{label} has no max_level — only the last tier may be open-ended");
            if (tier.MinLevel > tier.MaxLevel)
                problems.Add($"{label} min_level {tier.MinLevel} is above its max_level {tier.MaxLevel}");
            if (tier.MaxLevel <= previousMax)
            {
                problems.Add($"{label} max_level {tier.MaxLevel} is not above the previous tier's ({previousMax}) — tiers must be "
                    + "in ascending level order or later ones are unreachable");
            }

            previousMax = tier.MaxLevel ?? previousMax;
            Required(problems, $"{label} max_score", tier.MaxScore, 1);
            if (tier.Bots is not { Count: > 0 }) problems.Add($"{label} has no bots");
            foreach (var (number, bot) in (tier.Bots ?? []).Index())
            {
                if (bot == null) problems.Add($"{label} bot {number + 1} is null");
                else ValidateBot(bot, $"{label} bot {number + 1}", problems);
            }
        }
    }

    static void ValidateBot(PowerPlayBotDto bot, string label, List<string> problems)
    {
        if (bot.Progress is not { Length: > 0 }) problems.Add($"{label} has no progress values");
        foreach (int points in bot.Progress ?? []) AtLeast(problems, $"{label} progress value", points, 0);
        if (bot.Probability is not { } weights) problems.Add($"{label} has no probability list");
        else
        {
            if (bot.Progress != null && bot.Progress.Length != weights.Length)
            {
                problems.Add($"{label} has {weights.Length} probabilities for {bot.Progress.Length} progress values — "
                    + "one weight per value");
            }

            foreach (float weight in weights.Where(static weight => weight is < 0 or float.NaN))
                problems.Add(FormattableString.Invariant($"{label} probability {weight} — must be at least 0"));
            if (!weights.Any(static weight => weight > 0))
                problems.Add($"{label} probabilities are all 0 — it would always roll its first progress value");
        }

        Required(problems, $"{label} cooldown_minutes", bot.CooldownMinutes, 0);
        Required(problems, $"{label} warmup_minutes", bot.WarmupMinutes, 0);
    }

    static void AtLeast(List<string> problems, string label, int? value, int least, string unit = "")
    {
        if (value < least) problems.Add($"{label} {value}{unit} — must be at least {least}");
    }

    static void Required(List<string> problems, string label, int? value, int least)
    {
        if (value == null) problems.Add($"{label} (missing) — must be at least {least}");
        else AtLeast(problems, label, value, least);
    }

    static IEnumerable<string> FindWarnings(PowerPlayBundleDto doc)
    {
        if (doc.UnlockLevel < 1) yield return $"unlock level {doc.UnlockLevel} — runs as 1";
        if (doc.SessionCutoffMinutes is > 0 and < (int)TimeSpan.MinutesPerDay
            && doc.SessionDurationMinutes > doc.SessionCutoffMinutes)
        {
            yield return $"session cutoff {doc.SessionCutoffMinutes}m is shorter than the session "
                + $"({doc.SessionDurationMinutes}m) — a late session can be cut short by midnight";
        }

        foreach (var (label, points) in WinPointsOf(doc))
        {
            if (points == 0) yield return $"{label} win points are 0 — a {label} level win doesn't score";
        }

        foreach (string warning in FindRivalWarnings(doc).Concat(FindPrizeWarnings(doc))) yield return warning;
    }

    static IEnumerable<string> FindRivalWarnings(PowerPlayBundleDto doc)
    {
        if (doc is { BotCount: null, BotTiers: not null } && SmallestTierOf(doc) is < DefaultBotCount and var smallest)
        {
            yield return $"no bot count, and the smallest bot tier holds {smallest} — a backup or default count "
                + $"of {DefaultBotCount} would field duplicate rivals";
        }

        foreach (string warning in FindTierWarnings(doc.BotTiers ?? [])) yield return warning;
        int rivals = doc.BotCount ?? DefaultBotCount;
        if (doc.BotNames is []) yield return "the bot name pool is empty — rivals show as \"Rival 1\", \"Rival 2\" …";
        else if (doc.BotNames?.Count < rivals)
            yield return $"only {doc.BotNames.Count} bot names for {rivals} rivals — names repeat within a race";
    }

    static IEnumerable<string> FindTierWarnings(List<PowerPlayBotTierDto?> tiers)
    {
        long? previousMax = null;
        foreach (var (index, tier) in tiers.Index())
        {
            string label = $"bot tier {index + 1}", start = $"{label} starts at level {tier?.MinLevel}";
            if (tier?.MinLevel > previousMax + 1)
                yield return $"{start} but the previous tier ends at {previousMax} — levels in between race {label}";
            else if (tier?.MinLevel <= previousMax)
                yield return $"{start}, inside the previous tier (ends at {previousMax}) — the overlap races the previous tier";
            previousMax = tier?.MaxLevel ?? previousMax;

            foreach (var (number, bot) in (tier?.Bots ?? []).Index())
            {
                if (bot?.Progress is { Length: > 0 } progress && progress.Max() <= 0)
                    yield return $"{label} bot {number + 1} has no positive progress value — it never moves";
            }
        }
    }

    static IEnumerable<string> FindPrizeWarnings(PowerPlayBundleDto doc)
    {
        foreach (var (index, rank) in (doc.RankRewards ?? []).Index())
        {
            if (rank?.Rewards is not { Count: > 0 })
                yield return $"rank {index + 1} pays nothing — finishing there counts as a FAILED session";
        }

        long racers = (doc.BotCount ?? DefaultBotCount) + 1L;
        if (doc.RankRewards?.Count > racers)
        {
            yield return $"{doc.RankRewards.Count} rewarded ranks for a field of {racers} — "
                + $"ranks past {racers} can never be reached";
        }
    }
}

/// <summary>How one rival scores, in a document or as it ships.</summary>
public sealed class PowerPlayBotDto
{
    [Authored, JsonPropertyName("progress")] public int[]? Progress { get; set; }
    [Authored, JsonPropertyName("probability")] public float[]? Probability { get; set; }
    [Authored, JsonPropertyName("cooldown_minutes")] public int? CooldownMinutes { get; set; }
    [Authored, JsonPropertyName("warmup_minutes")] public int? WarmupMinutes { get; set; }
}

/// <summary>The rivals for a range of player levels, in a document or as they ship.</summary>
public sealed class PowerPlayBotTierDto
{
    [Authored, JsonPropertyName("min_level")] public int? MinLevel { get; set; }
    [Authored, JsonPropertyName("max_level")] public int? MaxLevel { get; set; }
    [Authored, JsonPropertyName("max_score")] public int? MaxScore { get; set; }
    [Authored, JsonPropertyName("bots")] public List<PowerPlayBotDto?>? Bots { get; set; }
}
