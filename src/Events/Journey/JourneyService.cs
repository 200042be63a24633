using System.Diagnostics.CodeAnalysis;
using Core.Analytics;
using Core.Economy;
using DorvoBrumo.Backend.Save;

namespace Core.LiveOps.Journey;

/// <summary>
/// The journey: a permanent ladder of rungs that the player's level reaches. Regular rungs pay rewards, once; meta rungs unlock
/// a background for the menu.
/// </summary>
public sealed class JourneyService : Service<JourneyService>, IPlayerSaveReloadable
{
    public const string LogTag = "[Journey]";
    public const string StateKey = "journey_state";
    public const string LiveOpsName = "journey";

    [Authored] JourneyConfig? m_config;
    [Authored] MetaBackgroundCatalog? m_metaCatalog;

    readonly SavedState<JourneyState> m_saved = new(StateKey, LogTag);
    readonly JourneyReports m_reports;
    JourneyLadder? m_ladder;
    int m_ladderHolds;
    int m_ladderAdoptedAtLevel;

    /// <summary>Set by a first run, an unreadable state or a new build.</summary>
    bool m_mustSettleBacklog;

    /// <summary>Many rungs are being paid at once: their backgrounds aren't downloaded one by one.</summary>
    bool m_isBulkSettling;

    public JourneyService() => m_reports = new JourneyReports(this);

    public event Action? Changed;

    /// <summary>The player has unlocked it, and there are rungs to show.</summary>
    public static bool IsAvailable => Instance.IsUnlocked && Instance.MilestoneCount > 0;

    public JourneyLadder Ladder => m_ladder ?? AdoptLadder(JourneyBundle.Doc, PlayerLevel);

    public bool HasLadder => Ladder.Source != JourneyLadder.LadderSource.None;

    public int PlayerLevel => Foundation.PlayerLevel.Value;

    public IReadOnlyList<MilestoneData> Milestones => Ladder.Milestones;

    public int MilestoneCount => Ladder.MilestoneCount;

    public int ContentVersion => Ladder.ContentVersion;

    public bool IsUnlocked => HasLadder && PlayerLevel >= Ladder.FeatureUnlockLevel;

    public int LadderTopLevel => MilestoneCount > 0 ? Milestones[^1].UnlockLevel : int.MaxValue;

    /// <summary>The level through which rungs are paid.</summary>
    public int AnimatedThroughLevel => Math.Min(State.AnimatedThroughLevel, PlayerLevel);

    public int SilentClaimMaxLevel => Ladder.SilentClaimMaxLevel;

    public bool HasPendingClaims => Milestones.Any(IsPendingPayout);

    public bool HasPresentablePendingClaims => ClaimableCount > 0;

    /// <summary>The rungs that wait to be paid on the screen.</summary>
    public int ClaimableCount => Milestones.Count(rung => IsPendingPayout(rung) && !IsSilentPayout(rung));

    public int ClaimedCount => Milestones.Count(IsReached);

    public string LiveOpsId => $"journey_v{ContentVersion}";

    static MetaBackgroundService Backgrounds => MetaBackgroundService.Instance;

    static int CurrentBuildNumber => int.TryParse(BuildParameters.Instance.BuildNumber, out int build) ? build : 0;

    JourneyState State => m_saved.Value;

    public override void OnCreate()
    {
        Load();
        Config.AddListener<int>(Foundation.PlayerLevel.Key, OnCurrentLevelChanged, invokeImmediately: false);
    }

    public void OnPlayerSaveReset()
    {
        Load();
        RefreshLadder(PlayerLevel, notify: false);
        RaiseChanged();
    }

    public bool RefreshLadder() => RefreshLadder(PlayerLevel, notify: true);

    /// <summary>Adopts the remote document if it has changed, unless the ladder is held.</summary>
    public bool RefreshLadder(int asOfLevel, bool notify)
    {
        if (m_ladderHolds > 0) return false;
        var doc = JourneyBundle.Doc;
        if (m_ladder != null && m_ladder.EvaluatedDoc == doc) return false;
        AdoptLadder(doc, asOfLevel);
        if (notify) RaiseChanged();
        return true;
    }

    /// <summary>Until it is released, no new document changes the rungs.</summary>
    public void HoldLadder()
    {
        _ = Ladder;
        m_ladderHolds++;
    }

    public void ReleaseLadder() => m_ladderHolds = Math.Max(m_ladderHolds - 1, 0);

    /// <summary>Makes every reached rung unpaid again, without a new analytics instance or a silent settle.</summary>
    public void DebugResetProgress()
    {
        m_saved.Value = new JourneyState
        {
            StartSentContentVersion = State.StartSentContentVersion,
            CompletedSentContentVersion = State.CompletedSentContentVersion,
        };
        MarkSettled();
    }

    public bool IsReached(MilestoneData milestone) => PlayerLevel >= milestone.UnlockLevel;

    /// <summary>A rung belongs to the player once it is reached, paid or not.</summary>
    public bool IsClaimed(MilestoneData milestone) => IsReached(milestone);

    public bool IsClaimed(string milestoneId) => Ladder.TryGetMilestone(milestoneId, out var milestone) && IsClaimed(milestone);

    public bool IsPendingPayout(MilestoneData milestone) => IsReached(milestone) && AnimatedThroughLevel < milestone.UnlockLevel;

    public bool IsSilentPayout(MilestoneData milestone) =>
        IsPendingPayout(milestone) && milestone.UnlockLevel <= SilentClaimMaxLevel;

    /// <summary>The first rung that isn't paid, reached or not; -1 at the top of the ladder.</summary>
    public int FrontierIndex()
    {
        for (int i = 0; i < MilestoneCount; i++)
        {
            if (IsPendingPayout(Milestones[i]) || !IsReached(Milestones[i])) return i;
        }

        return -1;
    }

    public bool IsMetaUnlocked(string? metaId) => !string.IsNullOrEmpty(metaId) && GetUnlockedMetaIds().Contains(metaId);

    /// <summary>The default background first, then in the order of the ladder.</summary>
    public List<string> GetUnlockedMetaIds()
    {
        var reached = Milestones.Where(rung => rung.HasBackground && IsReached(rung)).Select(rung => rung.MetaId!);
        if (Backgrounds.DefaultId.Length > 0) reached = reached.Prepend(Backgrounds.DefaultId);
        return [.. reached.Distinct()];
    }

    public bool TryGetNextLockedMeta([NotNullWhen(true)] out string? metaId, out int unlockLevel)
    {
        var next = Milestones.FirstOrDefault(rung => rung.HasBackground && !IsReached(rung));
        (metaId, unlockLevel) = (next?.MetaId, next?.UnlockLevel ?? 0);
        return metaId != null;
    }

    public void CollectPendingMilestones(List<MilestoneData> buffer)
    {
        buffer.Clear();
        buffer.AddRange(Milestones.Where(IsPendingPayout));
    }

    /// <summary>Pays a rung and moves past it.</summary>
    public JourneyClaimResult TryClaim(string? milestoneId, bool isAutoClaim)
    {
        if (!Ladder.TryGetMilestone(milestoneId, out var rung)) return JourneyClaimResult.Invalid;
        EnsureStartSent();
        if (!IsReached(rung)) return JourneyClaimResult.NotReached;
        if (!IsPendingPayout(rung)) return JourneyClaimResult.AlreadyClaimed;

        MintGrantIds([rung]);
        string grantId = State.PendingGrantIds[rung.Id];
        Pay(rung, grantId, isAutoClaim);
        m_reports.RungClaimed(rung, grantId, isAutoClaim);

        State.PendingGrantIds.Remove(rung.Id);
        if (!MovePaidThrough(rung.UnlockLevel)) m_saved.Save();
        if (!m_isBulkSettling) PrefetchNextMeta();
        RaiseChanged();
        return JourneyClaimResult.Success;
    }

    /// <summary>Moves the paid-through level up, but never past the player or the top rung.</summary>
    public void SetAnimatedThroughLevel(int level) => MovePaidThrough(level);

    public void ClaimAllPending() => ClaimPendingThrough(PlayerLevel);

    /// <summary>Pays without showing anything.</summary>
    public void ClaimPendingThrough(int level)
    {
        m_isBulkSettling = true;
        try { ClaimSilently(rung => IsPendingPayout(rung) && rung.UnlockLevel <= level); }
        finally { m_isBulkSettling = false; }

        SetAnimatedThroughLevel(level);
        PrefetchNextMeta();
    }

    /// <summary>
    /// Pays silently what the player didn't earn on this ladder: everything up to their level when they first meet the journey
    /// or a new build, and after a change of the ladder everything up to the level at which it changed.
    /// </summary>
    public void SettleBacklog()
    {
        string fingerprint = Ladder.Fingerprint;
        if (!m_mustSettleBacklog && State.SettledLadderFingerprint == fingerprint) return;
        int level = m_mustSettleBacklog ? PlayerLevel : Math.Min(PlayerLevel, m_ladderAdoptedAtLevel);
        m_mustSettleBacklog = false;
        ClaimPendingThrough(level);
        MarkSettled();
    }

    /// <summary>Pays the rungs that are never shown unlocking, such as the background that a new player starts with.</summary>
    public void SettleSilentClaims() => ClaimSilently(IsSilentPayout);

    public void PrefetchNextMeta()
    {
        int lead = Ladder.MetaPrefetchLeadLevels;
        if (lead > 0 && TryGetNextLockedMeta(out string? metaId, out int level) && level - PlayerLevel <= lead) Download(metaId);
    }

    /// <summary>Reports the start, once for each content version.</summary>
    public void EnsureStartSent()
    {
        if (!IsUnlocked || State.StartSentContentVersion == ContentVersion) return;
        State.StartSentContentVersion = ContentVersion;
        m_saved.Save();
        m_reports.Started();
    }

    public void NotifyScreenOpened(OpenCause openCause)
    {
        if (HasLadder) m_reports.ScreenOpened(openCause);
    }

    public void NotifyScreenClosed(bool animationFinished) => m_reports.ScreenClosed(animationFinished);

    public void NotifyResultsOpened(string metaId)
    {
        if (HasLadder) m_reports.ResultsOpened(metaId);
    }

    public void NotifyResultsClosed() => m_reports.ResultsClosed();

    static void Download(string? metaId) => Backgrounds.EnsureBigDownloadedAsync(metaId).Forget();

    JourneyLadder AdoptLadder(JourneyBundleDto? doc, int asOfLevel)
    {
        var before = m_ladder;
        var ladder = m_ladder = JourneyLadder.Resolve(doc, m_config != null ? m_config.Document : null, KnownMetaTest());
        if (before?.Fingerprint != ladder.Fingerprint) m_ladderAdoptedAtLevel = asOfLevel;

        if (ladder.WasRemoteRejected)
        {
            Log.Warning($"{LogTag} {JourneyBundle.Key} rejected, running the {(m_config != null ? "asset" : "empty")} "
                + $"ladder instead:\n • {string.Join("\n • ", ladder.RejectionProblems)}");
        }
        else if (before != null)
        {
            Log.Message($"{LogTag} Ladder adopted from {ladder.Source}: v{ladder.ContentVersion}, "
                + $"{ladder.MilestoneCount} milestones, fingerprint {ladder.Fingerprint}.");
        }

        if (ladder.DroppedMilestoneIds is { Count: > 0 } dropped)
        {
            Log.Message($"{LogTag} {dropped.Count} rung(s) name backgrounds or reward types "
                + $"this build doesn't have and were left out: {string.Join(", ", dropped)}");
        }

        return ladder;
    }

    Func<string, bool>? KnownMetaTest()
    {
        var catalog = m_metaCatalog != null ? m_metaCatalog : Backgrounds.Catalog;
        if (catalog != null) return id => catalog.IndexOf(id) >= 0;
        Log.Warning($"{LogTag} No MetaBackgroundCatalog to check the ladder against — "
            + "rungs naming backgrounds this build doesn't have will show without art.");
        return null;
    }

    void OnCurrentLevelChanged(int oldLevel, int newLevel)
    {
        if (PlayerSaveService.IsMirroring) return;
        RefreshLadder(oldLevel, notify: false);
        EnsureStartSent();
        ReportReachedRungs(oldLevel, newLevel);
        PrefetchNextMeta();
        RaiseChanged();
    }

    void Load()
    {
        m_saved.Load();
        int settled = State.SettledBuildNumber;
        m_mustSettleBacklog = settled == JourneyState.NeverSettled || settled != CurrentBuildNumber;
    }

    void RaiseChanged() => Listeners.Notify(Changed);

    void Pay(MilestoneData rung, string grantId, bool isAutoClaim)
    {
        if (!rung.IsMeta)
        {
            var payment = isAutoClaim ? PaymentMethod.Auto : PaymentMethod.Free;
            JourneyRewards.Grant(rung.Rewards, EconomyTransaction.For(EconomySources.Event(LiveOpsName), payment)
                .WithSourceId(rung.Id).WithLiveOps(LiveOpsName, LiveOpsId).WithGrant(grantId));
        }
        else if (!m_isBulkSettling)
        {
            Download(rung.MetaId);
        }
    }

    void ClaimSilently(Func<MilestoneData, bool> isDue)
    {
        List<MilestoneData> due = [.. Milestones.Where(isDue)];
        MintGrantIds(due);
        foreach (var rung in due) TryClaim(rung.Id, isAutoClaim: true);
    }

    void MintGrantIds(List<MilestoneData> rungs)
    {
        bool hasMinted = false;
        foreach (var rung in rungs) hasMinted |= rung.Id.Length > 0 && State.PendingGrantIds.TryAdd(rung.Id, GrantIds.New());
        if (hasMinted) m_saved.Save();
    }

    /// <summary>Never down, even if the ladder is shorter for a while: what was paid would be paid again.</summary>
    /// <returns>Whether it moved, and the state was saved.</returns>
    bool MovePaidThrough(int level)
    {
        level = Math.Min(level, Math.Min(PlayerLevel, LadderTopLevel));
        if (level <= State.AnimatedThroughLevel) return false;
        State.AnimatedThroughLevel = level;
        m_saved.Save();
        MaybeSendCompleted();
        return true;
    }

    void MarkSettled()
    {
        State.SettledBuildNumber = CurrentBuildNumber;
        State.SettledLadderFingerprint = Ladder.Fingerprint;
        m_mustSettleBacklog = false;
        m_saved.Save();
        RaiseChanged();
    }

    void ReportReachedRungs(int oldLevel, int newLevel)
    {
        int above = Math.Max(oldLevel, Math.Min(State.AnimatedThroughLevel, newLevel));
        List<MilestoneData> reached =
            [.. Milestones.Where(rung => rung.Id.Length > 0 && rung.UnlockLevel > above && rung.UnlockLevel <= newLevel)];
        MintGrantIds(reached);
        foreach (var rung in reached) m_reports.RungReached(rung);
    }

    void MaybeSendCompleted()
    {
        if (MilestoneCount == 0 || AnimatedThroughLevel < LadderTopLevel) return;
        if (State.CompletedSentContentVersion == ContentVersion) return;
        State.CompletedSentContentVersion = ContentVersion;
        m_saved.Save();
        m_reports.Completed();
    }
}

/// <summary>The answer of <see cref="JourneyService.TryClaim"/>.</summary>
public enum JourneyClaimResult
{
    Success = 0,

    /// <summary>The ladder has no such rung.</summary>
    Invalid = 1,

    NotReached = 2,
    AlreadyClaimed = 3,
}
