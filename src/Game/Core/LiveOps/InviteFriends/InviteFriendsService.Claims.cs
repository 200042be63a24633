/*
 * Pays the steps that the player has reached and remembers the paid rewards until they have been
 * shown. Both claim methods first make sure of a grant series, then run ClaimStep within a save
 * step, and at last save and announce. ClaimPendingStepsForReveal also queues the rewards, while
 * ClaimNextStepAsync hands them to its caller. The queue is read by GetPendingRevealRewards and
 * emptied by ConsumeReveal, neither of which pays anything.
 */
using Core.Economy;
using Core.Shop.Data;
using DorvoBrumo.Backend;
using DorvoBrumo.Referrals.Analytics;
using static Foundation.Config;

namespace Core.LiveOps.InviteFriends;

/// <summary>Paying steps, and the paid rewards that wait to be shown.</summary>
public sealed partial class InviteFriendsService
{
    const string EconomyLiveOpsName = "invite_friends";

    /// <summary>Such as "Coin:100|Life:2".</summary>
    const string PendingRevealKey = "invite_friends_pending_reveal";

    /// <summary>A step's grant id is this plus its index, so one that is claimed again after a crash pays nothing.</summary>
    const string GrantSeriesKey = "invite_friends_grant_series";

    public bool HasPendingReveal => PendingReveal.Length > 0;

    /// <summary>
    /// Written without the synced flag, so the queue belongs to this device.
    /// </summary>
    static string PendingReveal
    {
        get => Get(PendingRevealKey, "", ConfigFlags.Default);
        set => Set(PendingRevealKey, value);
    }

    /// <returns>How many steps were paid.</returns>
    public int ClaimPendingStepsForReveal()
    {
        // Read once, because it shrinks with each claim. As the loop's bound, 4 pending steps
        // would stop after 2, when i is 2 and only 2 are left.
        int count = PendingStepCount;
        if (count < 1) return 0;
        BeginGrantSeries();
        using (GlobalSave.BeginStep())
        {
            for (int i = 0; i < count; i++) QueueReveal(ClaimStep());
        }

        SaveAndAnnounce();
        return count;
    }

    /// <summary>Pays one step, and leaves the showing to the caller.</summary>
    public Promise<List<Reward>> ClaimNextStepAsync()
    {
        List<Reward> rewards = [];
        if (!HasPendingClaim) return Promise.Resolved(rewards);
        BeginGrantSeries();
        using (GlobalSave.BeginStep()) rewards.AddRange(ClaimStep());
        SaveAndAnnounce();
        return Promise.Resolved(rewards);
    }

    /// <summary>One for each kind; what can't be read is skipped.</summary>
    public List<Reward> GetPendingRevealRewards()
    {
        List<Reward> rewards = [];
        foreach (string entry in PendingReveal.Split('|'))
        {
            // "Coin:100|Life:0|x" gives only 100 coins. An empty queue splits into one empty
            // entry, which fails the pattern too.
            if (entry.Split(':', 2) is [var name, var number] && Enum.TryParse(name, out GameResourceType type)
                && long.TryParse(number, out long amount) && amount > 0) rewards.Add(new Reward(type, amount));
        }

        return [.. Reward.Aggregate(rewards)];
    }

    public void ConsumeReveal()
    {
        if (!HasPendingReveal) return;
        PendingReveal = "";
        SaveAndAnnounce();
    }

    /// <returns>The invitations that the last step still needs.</returns>
    public int JumpToLastStepForDebug()
    {
        if (Config is not { } config) return 0;
        // With 5 steps this is index 4: four steps count as claimed, and the last one is left to
        // reach.
        int last = StepCount - 1;
        (ClaimedSteps, ConsumedInvites) = (last, config.GetCumulativeTarget(last - 1));
        ForgetLocalProgress(shownStep: last);
        SaveAndAnnounce();
        return Math.Max(0, config.GetCumulativeTarget(last) - TotalInvites);
    }

    public void ResetClaimsForDebug()
    {
        // The bonus goes too, so the introduction can give its invitation again.
        ClaimedSteps = ConsumedInvites = BonusInvites = 0;
        ForgetLocalProgress(shownStep: -1);
        SaveAndAnnounce();
    }

    public IReadOnlyList<Reward> QueueRevealForDebug(int stepIndex)
    {
        var rewards = GetStepRewards(stepIndex);
        if (rewards.Count == 0) return rewards;
        QueueReveal(rewards);
        SaveAndAnnounce();
        return rewards;
    }

    static void BeginGrantSeries()
    {
        // An existing series is kept, since the grant ids of steps already paid are built on it. A
        // new one is on disk before the first payment, so a claim repeated after a crash uses the
        // same ids.
        if (Get(GrantSeriesKey, "").Length > 0) return;
        Set(GrantSeriesKey, GrantIds.New());
        GlobalSave.SaveToDisk();
    }

    static void QueueReveal(IReadOnlyList<Reward> rewards)
    {
        var entries = rewards.Where(static reward => reward.Amount > 0).Select(static reward => $"{reward.Type}:{reward.Amount}");
        // New entries go behind those still unseen: "Coin:100" and 2 lives become
        // "Coin:100|Life:2".
        PendingReveal = string.Join('|', PendingReveal.Length > 0 ? entries.Prepend(PendingReveal) : entries);
    }

    /// <summary>
    /// The caller must have checked that the step is pending and have called BeginGrantSeries. The
    /// index is taken before the counter moves, so step 3 of series "s" is granted as "s-3".
    /// </summary>
    IReadOnlyList<Reward> ClaimStep()
    {
        int step = ClaimedSteps;
        var rewards = GetStepRewards(step);
        EconomyService.Instance.Grant(rewards, EconomyTransaction.For(EconomySources.Event(EconomyLiveOpsName), PaymentMethod.Free)
            .WithSourceId(step).WithGrant($"{Get(GrantSeriesKey, "")}-{step}"));
        ConsumedInvites += GetStepSize(step);
        ClaimedSteps = step + 1;
        TalvenAnalytics.SendEvent(
            new InviteFriendRewardClaimedAnalyticsEvent(Config!, BackendService.Instance.PlayerId, step, TotalInvites, rewards));
        return rewards;
    }

    /// <summary>Drops the device-only progress when the counters are replaced.</summary>
    void ForgetLocalProgress(int shownStep)
    {
        (PendingReveal, AutoOpenShownForReachedSteps) = ("", -1);
        // Without a new series, steps climbed again would repeat their old grant ids and pay
        // nothing.
        Set(GrantSeriesKey, "");
        SetShownProgress(shownStep, 0);
    }
}
