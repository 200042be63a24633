/*
 * Turns a remote and a local document into one ladder that doesn't change afterwards. Resolve has
 * FindProblems run Validate on the remote document; a single problem rejects it whole, and
 * settings and rungs then come from the local one. An accepted document still takes what it leaves
 * null from the local one. TakeRungs copies the rungs this build can show and notes the ids of the
 * rest, and the lookups work on that copy. Validate can also be called alone, which gives the
 * warnings that Resolve leaves out.
 */
using System.Diagnostics.CodeAnalysis;
using Core.Shop.Data;

namespace Core.LiveOps.Journey;

/// <summary>The rungs and settings in force, resolved from the remote document and the shipped asset. Immutable.</summary>
public sealed class JourneyLadder
{
    public const int DefaultContentVersion = 1;
    public const int DefaultFeatureUnlockLevel = 1;
    public const int DefaultSilentClaimMaxLevel = 1;
    public const int DefaultMetaPrefetchLeadLevels = 5;

    readonly List<MilestoneData> m_milestones = [];
    /// <summary>
    /// Runs in step with m_milestones: entry n is the document position of rung n, with gaps where
    /// rungs were left out.
    /// </summary>
    readonly List<int> m_sourceIndices = [];
    readonly List<string> m_droppedIds = [];
    readonly Dictionary<string, int> m_chapters = [];

    JourneyLadder() { }

    public static JourneyLadder Empty { get; } = new();

    public LadderSource Source { get; private init; }

    /// <summary>The remote document that was looked at, accepted or not.</summary>
    public JourneyBundleDto? EvaluatedDoc { get; private init; }

    public IReadOnlyList<string> RejectionProblems { get; private init; } = [];

    public bool WasRemoteRejected => RejectionProblems.Count > 0;

    /// <summary>The rungs whose background or reward type this build lacks.</summary>
    public IReadOnlyList<string> DroppedMilestoneIds => m_droppedIds;

    public IReadOnlyList<MilestoneData> Milestones => m_milestones;

    public int MilestoneCount => m_milestones.Count;

    /// <summary>Analytics take each version for a new instance of the journey.</summary>
    public int ContentVersion { get; private init; } = DefaultContentVersion;

    public int FeatureUnlockLevel { get; private init; } = DefaultFeatureUnlockLevel;

    /// <summary>Rungs up to this level are paid without being shown.</summary>
    public int SilentClaimMaxLevel { get; private init; } = -1;

    /// <summary>How many levels ahead the next background is downloaded; 0 for never.</summary>
    public int MetaPrefetchLeadLevels { get; private init; }

    /// <summary>Changes exactly when the sequence of unlock levels does.</summary>
    public string Fingerprint { get; private set; } = "";

    /// <param name="isKnownMeta">Whether this build has a background; if null, all count as known.</param>
    public static JourneyLadder Resolve(JourneyBundleDto? remote, JourneyBundleDto? local, Func<string, bool>? isKnownMeta)
    {
        var problems = remote != null ? FindProblems(remote, isKnownMeta) : [];
        var accepted = problems.Count == 0 ? remote : null;
        // With nothing to run, a rejected document still gets a ladder of its own, without rungs,
        // so that its problems can be read from it.
        if (accepted == null && local == null)
            return remote == null ? Empty : new JourneyLadder { EvaluatedDoc = remote, RejectionProblems = problems };

        // Each setting is resolved by itself: a remote document without a content version runs
        // with a local 3, one with feature level 0 runs as 1. SilentClaimMaxLevel has no lower
        // bound, so a negative value is kept.
        var ladder = new JourneyLadder
        {
            Source = accepted != null ? LadderSource.Remote : LadderSource.Asset,
            EvaluatedDoc = remote,
            RejectionProblems = problems,
            ContentVersion = Math.Max(accepted?.ContentVersion ?? local?.ContentVersion ?? DefaultContentVersion, 1),
            FeatureUnlockLevel = Math.Max(
                accepted?.FeatureUnlockLevel ?? local?.FeatureUnlockLevel ?? DefaultFeatureUnlockLevel, 1),
            SilentClaimMaxLevel = accepted?.SilentClaimMaxLevel ?? local?.SilentClaimMaxLevel ?? DefaultSilentClaimMaxLevel,
            MetaPrefetchLeadLevels = Math.Max(
                accepted?.MetaPrefetchLeadLevels ?? local?.MetaPrefetchLeadLevels ?? DefaultMetaPrefetchLeadLevels, 0),
        };
        // The rungs come from one document as a whole and are never merged. A remote document
        // whose list is null, not empty, leaves them to the local one, whose rungs don't go
        // through Validate here.
        ladder.TakeRungs(accepted?.Milestones ?? local?.Milestones ?? [], isKnownMeta);
        return ladder;
    }

    /// <param name="problems">Gets what makes the document unusable.</param>
    /// <param name="warnings">Gets what is odd but tolerated.</param>
    public static void Validate(JourneyBundleDto doc, List<string> problems, List<string>? warnings)
    {
        // A comparison with null is false, so unset numbers pass here and get their fallback in
        // Resolve.
        if (doc.ContentVersion < 1) problems.Add($"content version {doc.ContentVersion} — must be at least 1");
        if (doc.FeatureUnlockLevel < 1) warnings?.Add($"feature unlock level {doc.FeatureUnlockLevel} — runs as 1");
        if (doc.MetaPrefetchLeadLevels < 0)
            warnings?.Add($"meta prefetch lead {doc.MetaPrefetchLeadLevels} — runs as 0 (no prefetch)");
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

            // Compares with the highest level so far, not with the last one: in 10, 5, 7 both 5
            // and 7 are reported, since 10 stays the mark.
            ValidateLevel(label, rung.UnlockLevel, i > 0 ? highest : null, problems);
            highest = Math.Max(highest, rung.UnlockLevel);

            if (!rung.IsKnownKind) problems.Add($"{label} has unknown kind {rung.Kind} — 0 regular, 1 meta");
            else if (rung.IsMeta) ValidateMeta(label, rung, metaIds, problems, warnings);
            else ValidateRegular(label, rung, problems, warnings);
        }
    }

    /// <summary>The rung's place in its document, which is what analytics count by.</summary>
    public int SourceIndexOf(int index) => (uint)index < m_sourceIndices.Count ? m_sourceIndices[index] : index;

    /// <summary>
    /// Records compare by value but their Rewards lists by reference, so a rung built for another
    /// ladder isn't found. IndexOf then gives -1, which the other overload returns as it is,
    /// because the cast to uint puts it past the end.
    /// </summary>
    public int SourceIndexOf(MilestoneData milestone) => SourceIndexOf(m_milestones.IndexOf(milestone));

    /// <summary>From 1 in the order of the ladder; 0 for a background that isn't on it.</summary>
    public int GetChapterNumber(string? metaId) => metaId != null ? m_chapters.GetValueOrDefault(metaId) : 0;

    public bool TryGetMilestone(string? id, [NotNullWhen(true)] out MilestoneData? milestone)
    {
        // Rungs of the local document may have an empty id, so an empty one must not be looked up.
        milestone = string.IsNullOrEmpty(id) ? null : m_milestones.Find(rung => rung.Id == id);
        return milestone != null;
    }

    /// <summary>
    /// One reward line of an unknown type hides the whole rung, so that nobody is paid only part of
    /// it. A meta rung without an id counts as showable, and isKnownMeta is never asked about an
    /// empty one.
    /// </summary>
    static bool IsShowable(JourneyMilestoneDto rung, Func<string, bool>? isKnownMeta) => rung.IsMeta
        ? isKnownMeta == null || string.IsNullOrEmpty(rung.MetaId) || isKnownMeta(rung.MetaId)
        : rung.Rewards == null || rung.Rewards.TrueForAll(line => line == null || line.IsKnownType);

    /// <summary>The count, and the 32-bit FNV-1a hash of the levels' bytes, least significant first.</summary>
    static string FingerprintOf(List<MilestoneData> rungs)
    {
        const uint OffsetBasis = 2166136261, Prime = 16777619;
        uint hash = OffsetBasis;
        foreach (var rung in rungs)
        {
            // Level 300 (0x12C) feeds in 0x2C, 0x01, 0 and 0. The product has to wrap at 32 bits,
            // also where a build checks for overflow.
            for (int shift = 0; shift < 32; shift += 8) hash = unchecked((hash ^ (byte)(rung.UnlockLevel >> shift)) * Prime);
        }

        return rungs.Count == 0 ? "" : $"{rungs.Count}-{hash:x8}";
    }

    static List<string> FindProblems(JourneyBundleDto remote, Func<string, bool>? isKnownMeta)
    {
        var problems = new List<string>();
        Validate(remote, problems, null);
        // With no problems so far, Validate has found no null rung, so rung! holds. One showable
        // rung is enough to accept the document; TakeRungs drops the others.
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
            // The order matters: IsPrize is asked only about types this build defines. An unknown
            // type is just a warning, because IsShowable leaves the rung out.
            if (line is not { Amount: > 0 })
            {
                problems.Add($"{label} reward {i} pays nothing (type {line?.Type}, amount {line?.Amount})");
            }
            else if (!line.IsKnownType)
            {
                warnings?.Add($"{label} reward {i} is type {line.Type}, which this build doesn't define — "
                    + "builds without it leave the whole rung out");
            }
            else if (!line.IsPrize)
            {
                problems.Add($"{label} reward {i} is {(GameResourceType)line.Type}, which is lost outside its own event or level");
            }
        }
    }

    void TakeRungs(List<JourneyMilestoneDto?> rungs, Func<string, bool>? isKnownMeta)
    {
        for (int i = 0; i < rungs.Count; i++)
        {
            // A skipped rung still uses up its i, so source positions keep matching the document:
            // with the second of four left out, index 1 maps to 2.
            if (rungs[i] is not { } rung) continue;
            if (!IsShowable(rung, isKnownMeta))
            {
                m_droppedIds.Add(rung.Id ?? "");
                continue;
            }

            var milestone = rung.ToMilestoneData();
            m_milestones.Add(milestone);
            m_sourceIndices.Add(i);
            // Count + 1 is worked out before the insertion, and a repeat changes nothing: with
            // backgrounds a, b, a, c the numbers are a 1, b 2, c 3.
            if (milestone.HasBackground) m_chapters.TryAdd(milestone.MetaId!, m_chapters.Count + 1);
        }

        // Taken after the drops, so builds that show different rungs of one document can get
        // different fingerprints.
        Fingerprint = FingerprintOf(m_milestones);
    }

    public enum LadderSource
    {
        /// <summary>There is no journey.</summary>
        None = 0,
        Asset = 1,
        /// <summary>
        /// The remote document was accepted, though the rungs are the local ones if its list is
        /// null.
        /// </summary>
        Remote = 2,
    }
}
