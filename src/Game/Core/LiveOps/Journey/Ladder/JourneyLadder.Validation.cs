/*
 * Checks a journey document and sorts the findings into problems, which make it unusable, and
 * warnings, which don't. Validate walks the rungs in order, carrying the ids, background ids and
 * highest level seen so far, and passes each rung to the level check and then to the check for its
 * kind. It goes on after a problem, so the list names everything found in one pass. FindProblems
 * drops the warnings and adds a test that this build can show at least one rung.
 */
namespace Core.LiveOps.Journey;

public sealed partial class JourneyLadder
{
    /// <param name="problems">Gets what makes the document unusable.</param>
    /// <param name="warnings">Gets what is odd but tolerated.</param>
    public static void Validate(JourneyBundleDto doc, List<string> problems, List<string>? warnings)
    {
        // An unset value is null, and a comparison with null is false, so fields left to the
        // config pass these checks.
        if (doc.ContentVersion < 1) problems.Add($"content version {doc.ContentVersion} — must be at least 1");
        if (doc.FeatureUnlockLevel < 1) warnings?.Add($"feature unlock level {doc.FeatureUnlockLevel} — runs as 1");
        if (doc.MetaPrefetchLeadLevels < 0)
            warnings?.Add($"meta prefetch lead {doc.MetaPrefetchLeadLevels} — runs as 0 (no prefetch)");
        // A missing list is allowed, because the rungs then come from the config; a list that is
        // present but empty is a problem.
        if (doc.Milestones == null) return;
        if (doc.Milestones.Count == 0)
            problems.Add("the ladder is empty — the Journey would disappear and every owned background with it");

        HashSet<string> ids = [], metaIds = [];
        int highest = int.MinValue;
        foreach (var (i, rung) in doc.Milestones.Index())
        {
            string label = string.IsNullOrEmpty(rung?.Id) ? $"milestone {i}" : $"milestone {i} '{rung.Id}'";
            if (rung == null)
            {
                problems.Add($"{label} is null");
                continue;
            }

            if (string.IsNullOrEmpty(rung.Id)) problems.Add($"{label} has no id — its payout can never be recorded");
            else if (!ids.Add(rung.Id))
                problems.Add($"{label}: duplicate id — the popup keys its rows by id, two rungs would fight over one row");

            // Levels are compared with the highest so far, not just the rung before. For 5, 12, 8,
            // 10 both 8 and 10 are reported against 12. The first rung has nothing to compare
            // with, and null makes both comparisons false.
            ValidateLevel(label, rung.UnlockLevel, i > 0 ? highest : null, problems);
            highest = Math.Max(highest, rung.UnlockLevel);

            if (!rung.IsKnownKind) problems.Add($"{label} has unknown kind {rung.Kind} — 0 regular, 1 meta");
            else if (rung.IsMeta) ValidateMeta(label, rung, metaIds, problems, warnings);
            else ValidateRegular(label, rung, problems, warnings);
        }
    }

    static List<string> FindProblems(JourneyBundleDto remote, Func<string, bool>? isKnownMeta)
    {
        var problems = new List<string>();
        Validate(remote, problems, null);
        // Runs only when Validate found no problem, which also rules out null rungs, so the
        // null-forgiving argument holds.
        if (problems.Count == 0 && remote.Milestones is { } rungs && !rungs.Exists(rung => IsShowable(rung!, isKnownMeta)))
            problems.Add("every rung names a background or reward type this build doesn't have — nothing would be left to show");
        return problems;
    }

    static void ValidateLevel(string label, int level, int? highestBefore, List<string> problems)
    {
        if (level < 0) problems.Add($"{label} unlocks at level {level} — must be 0 or more");
        if (level == highestBefore)
        {
            problems.Add($"{label} shares unlock level {level} with the previous rung — payout is "
                + "tracked by level, so paying one settles both and the other grants nothing");
        }
        else if (level < highestBefore)
        {
            problems.Add($"{label} unlocks at level {level}, below the previous rung's {highestBefore} — "
                + "levels must strictly increase down the list");
        }
    }

    static void ValidateMeta(
        string label, JourneyMilestoneDto rung, HashSet<string> seenMetaIds, List<string> problems, List<string>? warnings)
    {
        // A missing background id is a problem, but a repeated one is only a warning, since owning
        // the same background twice changes nothing.
        if (string.IsNullOrEmpty(rung.MetaId)) problems.Add($"{label} is a meta rung with no meta id");
        else if (!seenMetaIds.Add(rung.MetaId))
            warnings?.Add($"{label} unlocks '{rung.MetaId}' again — it is already owned from an earlier rung");
        if (rung.Rewards is { Count: > 0 and var count })
            warnings?.Add($"{label} is a meta rung; its {count} reward line(s) are ignored");
    }

    static void ValidateRegular(string label, JourneyMilestoneDto rung, List<string> problems, List<string>? warnings)
    {
        if (!string.IsNullOrEmpty(rung.MetaId)) warnings?.Add($"{label} is a regular rung; its meta id '{rung.MetaId}' is ignored");
        if (rung.Rewards is not { Count: > 0 } lines)
        {
            warnings?.Add($"{label} is a regular rung that grants nothing");
            return;
        }

        foreach (var (i, line) in lines.Index())
        {
            // The pattern also matches a null line, hence the null-conditional reads in the
            // message. An unknown type is looked at only when the amount is positive, and it stays
            // a warning.
            if (line is not { Amount: > 0 })
            {
                problems.Add($"{label} reward {i} pays nothing (type {line?.Type}, amount {line?.Amount})");
            }
            else if (!line.IsKnownType)
            {
                warnings?.Add($"{label} reward {i} is type {line.Type}, which this build doesn't define — "
                    + "builds without it leave the whole rung out");
            }
        }
    }
}
