using Core.Economy;

namespace Core.LiveOps.Journey;

/// <summary>Payouts. Each has a grant id that is saved first, so one that is repeated after a crash pays nothing twice.</summary>
public sealed partial class JourneyService
{
    /// <summary>Set by a first run, an unreadable state or a new build.</summary>
    bool m_mustSettleBacklog;

    /// <summary>Many rungs are being paid at once: their backgrounds aren't downloaded one by one.</summary>
    bool m_isBulkSettling;

    public JourneyClaimResult TryClaim(string? milestoneId, bool isAutoClaim)
    {
        if (!Ladder.TryGetMilestone(milestoneId, out var rung)) return JourneyClaimResult.Invalid;
        EnsureStartSent();
        if (!IsReached(rung)) return JourneyClaimResult.NotReached;
        if (!IsPendingPayout(rung)) return JourneyClaimResult.AlreadyClaimed;

        MintGrantIds([rung]);
        string grantId = State.PendingGrantIds[rung.Id];
        Pay(rung, grantId, isAutoClaim);
        ReportCompletedRung(rung, grantId, isAutoClaim);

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

    static void Download(string? metaId) => Backgrounds.EnsureBigDownloadedAsync(metaId).Forget();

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

    /// <returns>Whether it moved, and the state was saved.</returns>
    bool MovePaidThrough(int level)
    {
        int lowest = AnimatedThroughLevel;
        level = level < lowest ? lowest : Math.Min(level, Math.Min(PlayerLevel, LadderTopLevel));
        if (level == State.AnimatedThroughLevel) return false;
        State.AnimatedThroughLevel = level;
        m_saved.Save();
        MaybeSendCompleted();
        return true;
    }

    void MarkSettled()
    {
        (State.SettledBuildNumber, State.SettledLadderFingerprint) = (CurrentBuildNumber, Ladder.Fingerprint);
        m_mustSettleBacklog = false;
        m_saved.Save();
        RaiseChanged();
    }
}
