namespace Core.LiveOps.PowerPlay;

/// <summary>
/// Warnings about values that are valid but unlikely, for authors of documents. The game itself doesn't call this.
/// </summary>
public sealed partial class PowerPlaySettings
{
    static IEnumerable<string> FindWarnings(PowerPlayBundleDto doc)
    {
        if (doc.UnlockLevel < 1) yield return $"unlock level {doc.UnlockLevel} — runs as 1";
        if (doc.SessionCutoffMinutes is > 0 and < (int)TimeSpan.MinutesPerDay
            && doc.SessionDurationMinutes > doc.SessionCutoffMinutes)
        {
            yield return $"session cutoff {doc.SessionCutoffMinutes}m is shorter than the session "
                + $"({doc.SessionDurationMinutes}m) — "
                + "a late session can be cut short by midnight";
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
            yield return $"{doc.RankRewards.Count} rewarded ranks for a field of {racers} — ranks past {racers} can never be reached";
    }
}
