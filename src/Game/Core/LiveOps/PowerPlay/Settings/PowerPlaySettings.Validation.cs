namespace Core.LiveOps.PowerPlay;

/// <summary>What makes a remote document unusable.</summary>
public sealed partial class PowerPlaySettings
{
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
            problems.Add(
                $"session cutoff {doc.SessionCutoffMinutes} minutes is a day or more — every window would close the "
                + "moment it opened");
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

    static (string Label, int? Points)[] WinPointsOf(PowerPlayBundleDto doc) =>
        [("normal", doc.NormalWinPoints), ("hard", doc.HardWinPoints), ("super hard", doc.SuperHardWinPoints)];

    static int SmallestTierOf(PowerPlayBundleDto doc) => doc.BotTiers == null
        ? PowerPlayBotTable.SmallestTierSize(PowerPlayBotTable.Tiers, DefaultBotCount)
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
                problems.Add(
                    $"{label} has {weights.Length} probabilities for {bot.Progress.Length} progress values — one "
                    + "weight per value");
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
}
