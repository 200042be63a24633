using static Core.LiveOps.LiveOpsButtonGroup;

namespace Core.LiveOps;

/// <summary>The order of buttons in a menu column: by group, then the longer window unless pinned, then by the table.</summary>
public static class LiveOpsButtonPriority
{
    static readonly (LiveOpsButtonId Id, LiveOpsButtonGroup Group)[] s_lookup =
    [
        (LiveOpsButtonId.RemoveAds, PinnedOffer),
        (LiveOpsButtonId.DailyReward, PinnedOffer),
        (LiveOpsButtonId.WelcomeOffer, PinnedOffer),
        (LiveOpsButtonId.ProgressOffer, PinnedOffer),
        (LiveOpsButtonId.DorvoChoiceOffer, PinnedOffer),
        (LiveOpsButtonId.DynamicDorvoChoiceOffer, PinnedOffer),
        (LiveOpsButtonId.PushTheTempo, PinnedOffer),
        (LiveOpsButtonId.StepOffer, PinnedOffer),
        (LiveOpsButtonId.WatchAndWinOffer, TimedOffer),
        (LiveOpsButtonId.OnePlusOneOffer, TimedOffer),
        (LiveOpsButtonId.InviteFriends, PinnedBottomOffer),
        (LiveOpsButtonId.DailyTask, IndividualEvent),
        (LiveOpsButtonId.RoadRunner, IndividualEvent),
        (LiveOpsButtonId.BrumoLeague, MultiplayerEvent),
        (LiveOpsButtonId.DartNight, MultiplayerEvent),
        (LiveOpsButtonId.TroubleTrap, MultiplayerEvent),
        (LiveOpsButtonId.TowerTrap, MultiplayerEvent),
        (LiveOpsButtonId.PowerPlay, MultiplayerEvent),
    ];

    static readonly Dictionary<LiveOpsButtonId, int> s_rankById = s_lookup.Index().ToDictionary(r => r.Item.Id, r => r.Index);
    static readonly HashSet<LiveOpsButtonId> s_reportedUnlisted = [];

    public static LiveOpsButtonGroup GroupOf(LiveOpsButtonId id)
    {
        if (s_rankById.TryGetValue(id, out int rank)) return s_lookup[rank].Group;
        if (s_reportedUnlisted.Add(id))
        {
            Log.Error(
                $"[LiveOpsButtonPriority] {id} has no entry in the static lookup — ordered as a {TimedOffer} until one is added.");
        }

        return TimedOffer;
    }

    public static LiveOpsButtonKind KindOf(LiveOpsButtonId id) =>
        GroupOf(id) > PinnedBottomOffer ? LiveOpsButtonKind.Event : LiveOpsButtonKind.Offer;

    public static bool IsPinned(LiveOpsButtonGroup group) => group is PinnedOffer or PinnedBottomOffer;

    public static int StaticRank(LiveOpsButtonId id) => s_rankById.GetValueOrDefault(id, int.MaxValue);

    public static double Score(long durationMs) => Math.Max(0, durationMs) / 1000.0;

    public static double Score(long startMs, long endMs) => Score(endMs - startMs);

    /// <summary>Negative if the first button stands above the second.</summary>
    public static int Compare(double aScore, LiveOpsButtonId aId, double bScore, LiveOpsButtonId bId)
    {
        var group = GroupOf(aId);
        int order = group - GroupOf(bId);
        if (order == 0 && !IsPinned(group)) order = Math.Floor(bScore).CompareTo(Math.Floor(aScore));
        return order != 0 ? order : StaticRank(aId).CompareTo(StaticRank(bId));
    }
}
