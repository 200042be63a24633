using Core.Economy;
using Core.Shop.Data;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using DorvoBrumo.Referrals;
using DorvoBrumo.Referrals.Analytics;

namespace Core.LiveOps.InviteFriends;

/// <summary>Bring a Pal: a ladder of rewards, climbed by invited friends who have won enough levels. It needs a server.</summary>
public sealed class InviteFriendsService : Service<InviteFriendsService>, ILiveOpsFeature, IPlayerSaveReloadable
{
    public const string Key = "invite_friends";
    const string LogTag = "[InviteFriendsService]";
    const string IntroSeenKey = "invite_friends_intro_seen", UnlockSeenKey = "invite_friends_unlock_seen";
    const string ShownStepKey = "invite_friends_shown_step", ShownProgressKey = "invite_friends_shown_progress";
    const string ClaimedStepsKey = "invite_friends_claimed_steps", ConsumedInvitesKey = "invite_friends_consumed_invites";
    const string BonusInvitesKey = "invite_friends_bonus_invites", ClaimBasisKey = "invite_friends_claim_basis";

    /// <summary>Such as "Coin:100|Life:2".</summary>
    const string PendingRevealKey = "invite_friends_pending_reveal";

    /// <summary>A step's grant id is this plus its index, so one that is claimed again after a crash pays nothing.</summary>
    const string GrantSeriesKey = "invite_friends_grant_series";

    readonly HashSet<string> m_warnedRewardTypes = new(StringComparer.OrdinalIgnoreCase);
    readonly Dictionary<InviteFriendsConfig.Entry, List<Reward>> m_stepRewards = [];
    InviteFriendsConfig? m_cachedConfig, m_rewardsConfig;
    bool m_unlockNotified;
    (string? PlayerId, string? Condition) m_basis;

    public event Action? Changed;

    /// <summary>Until then the counters may be about to be replaced, so nothing is claimed or compared.</summary>
    public static bool IsPlayerSaveSettled =>
        PlayerSaveService.Instance is var save && !save.IsResetting && !save.IsSwitchResetPending
        && save.LocalSaveTimestamp != DateTime.MinValue;

    public override int ExecutionOrder => -30;

    public InviteFriendsConfig? Config => InviteFriendsConfig.Current;

    public string FeatureKey => Key;

    public LiveOpsButtonId ButtonId => new("InviteFriends", LiveOpsButtonGroup.PinnedBottomOffer, 10);

    public int OwedCount => PendingStepCount;

    public bool IsFeatureEnabled => Config != null && InviteFriendsFeature.Enabled && BackendService.Instance.IsConfigured;

    public int UnlockLevel => Config?.UnlockLevel ?? int.MaxValue;

    public int PlayerLevel => Foundation.PlayerLevel.Value;

    public bool IsUnlocked => IsFeatureEnabled && PlayerLevel >= UnlockLevel;

    public bool IsTeaserCandidate => IsFeatureEnabled && !IsUnlocked;

    public bool HasActiveEvent => IsUnlocked && !IsLadderComplete;

    public long RemainingMs => 0;

    public bool NeedsIntro => IsUnlocked && IsPlayerSaveSettled && !Foundation.Config.Get(IntroSeenKey, false);

    public bool UnlockSeen => Foundation.Config.Get(UnlockSeenKey, false);

    /// <summary>The steps that the open screen has shown as claimed; -1 while it is closed.</summary>
    public int PopupCollectedSteps { get; set; } = -1;

    /// <summary>The reached steps for which the screen last opened by itself.</summary>
    public int AutoOpenShownForReachedSteps { get; set; } = -1;

    /// <summary>They are claimed in their order, and each uses up its invitations.</summary>
    public int ClaimedSteps
    {
        get => Count(ClaimedStepsKey);
        private set => Foundation.Config.Set(ClaimedStepsKey, value, ConfigFlags.Synced);
    }

    public int ConsumedInvites
    {
        get => Count(ConsumedInvitesKey);
        private set => Foundation.Config.Set(ConsumedInvitesKey, value, ConfigFlags.Synced);
    }

    public int BonusInvites
    {
        get => Count(BonusInvitesKey);
        private set => Foundation.Config.Set(BonusInvitesKey, value, ConfigFlags.Synced);
    }

    public bool TutorialInviteGranted => BonusInvites > 0;

    public int TotalInvites => BonusInvites + Math.Max(0, ReferralService.Instance.GetCompletedCount(Config?.Condition));

    public int StepCount => Config?.StepCount ?? 0;

    public bool HasPrestige => Config?.HasPrestige ?? false;

    public bool IsLadderComplete => Config?.IsStepIndexValid(ClaimedSteps) == false;

    public StepView CurrentStep => GetStepView(ClaimedSteps, ConsumedInvites);

    /// <summary>A step without a known reward holds up all later ones until the document is corrected.</summary>
    public int PendingStepCount
    {
        get
        {
            if (!IsPlayerSaveSettled) return 0;
            int first = ClaimedSteps, step = first;
            for (int left = TotalInvites - ConsumedInvites; left >= GetStepSize(step) && GetStepRewards(step).Count > 0; step++)
                left -= GetStepSize(step);
            return step - first;
        }
    }

    public bool HasPendingClaim => PendingStepCount > 0;

    public int ReachedSteps => ClaimedSteps + PendingStepCount;

    /// <summary>The pending steps that the screen hasn't shown yet.</summary>
    public int UncollectedStepCount => Math.Max(0, PendingStepCount - Math.Max(0, PopupCollectedSteps - ClaimedSteps));

    public bool HasPendingReveal => PendingReveal.Length > 0;

    static string PendingReveal
    {
        get => Foundation.Config.Get(PendingRevealKey, "", ConfigFlags.Default);
        set => Foundation.Config.Set(PendingRevealKey, value);
    }

    public override void OnCreate()
    {
        m_cachedConfig = Config;
        ReferralService.Instance.StateChanged += () => Listeners.Notify(Changed);
        ReferralService.Instance.ReferrerProfileUpdated += static _ =>
            MenuFlows.EnqueueByItself<InviteFriendsWelcomeSequence>();
        ReferralService.Instance.RefereeConditionCompleted += (referee, condition) =>
            TalvenAnalytics.SendEvent(new InviteFriendCompletedReceivedAnalyticsEvent(referee, condition, TotalInvites));
    }

    public override void OnUpdate() => Tick();

    public void Tick()
    {
        var config = Config;
        if (config != null && IsPlayerSaveSettled)
        {
            EnsureClaimBasis(config.Condition);
            NotifyUnlockIfNeeded();
        }

        if (config == m_cachedConfig) return;
        m_cachedConfig = config;
        Listeners.Notify(Changed);
    }

    public void OnPlayerSaveReset()
    {
        (m_basis, m_unlockNotified) = (default, false);
        ForgetLocalProgress(shownStep: -1);
        Listeners.Notify(Changed);
    }

    public double CalculatePriorityScore() => 0;

    /// <summary>Where the bar stood when the player last saw this step.</summary>
    public int GetShownProgress(int stepIndex) => Foundation.Config.Get(ShownStepKey, -1) == stepIndex ? Count(ShownProgressKey) : 0;

    public void SetShownProgress(int stepIndex, int progress)
    {
        Foundation.Config.Set(ShownStepKey, stepIndex);
        Foundation.Config.Set(ShownProgressKey, Math.Max(0, progress));
    }

    /// <summary>The one invitation that the introduction gives away.</summary>
    public bool GrantTutorialInvite()
    {
        if (TutorialInviteGranted) return false;
        BonusInvites = 1;
        SaveAndAnnounce();
        return true;
    }

    public void AcknowledgeIntro()
    {
        if (Foundation.Config.Get(IntroSeenKey, false)) return;
        Foundation.Config.Set(IntroSeenKey, true, ConfigFlags.Synced);
        TalvenAnalytics.SendEvent(new InviteFriendsTutorialCompleteAnalyticsEvent(PlayerLevel));
        SaveAndAnnounce();
    }

    public void NotifyTutorialStarted() => TalvenAnalytics.SendEvent(new InviteFriendsTutorialStartAnalyticsEvent(PlayerLevel));

    public void NotifyScreenOpened(InviteFriendsOpenSource source) =>
        TalvenAnalytics.SendEvent(new InviteFriendsOpenAnalyticsEvent(this, source));

    public void NotifyScreenClosed(double timeOnScreen, bool shared) =>
        TalvenAnalytics.SendEvent(new InviteFriendsClosedAnalyticsEvent(timeOnScreen, shared, ClaimedSteps, TotalInvites));

    public void ResetIntroForDebug()
    {
        Foundation.Config.Set(IntroSeenKey, false, ConfigFlags.Synced);
        SaveAndAnnounce();
    }

    public int GetStepSize(int stepIndex) => FindStep(stepIndex)?.Size ?? 1;

    public int GetStepChestType(int stepIndex) => FindStep(stepIndex)?.ChestType ?? InviteFriendsConfig.NoChest;

    public IReadOnlyList<Reward> GetStepRewards(int stepIndex)
    {
        if (FindStep(stepIndex) is not { } step) return [];
        if (m_rewardsConfig != Config) m_stepRewards.Clear();
        m_rewardsConfig = Config;
        return m_stepRewards.TryGetValue(step, out var rewards) ? rewards : m_stepRewards[step] = ReadRewards(step);
    }

    /// <summary>The step that these counters point at; the last one, and full, if the ladder ends before.</summary>
    public StepView GetStepView(int claimedSteps, int consumedInvites)
    {
        bool complete = Config?.IsStepIndexValid(claimedSteps) == false;
        int index = HasPrestige ? claimedSteps : Math.Min(claimedSteps, StepCount - 1), target = GetStepSize(index);
        int progress = complete ? target : Math.Clamp(TotalInvites - consumedInvites, 0, target);
        return new StepView(index, target, progress, complete, GetStepRewards(index), GetStepChestType(index));
    }

    /// <returns>How many steps were paid.</returns>
    public int ClaimPendingStepsForReveal()
    {
        int count = PendingStepCount;
        if (count < 1) return 0;
        BeginGrantSeries();
        for (int i = 0; i < count; i++) QueueReveal(ClaimStep());
        SaveAndAnnounce();
        return count;
    }

    /// <summary>Pays one step, and leaves the showing to the caller.</summary>
    public Promise<List<Reward>> ClaimNextStepAsync()
    {
        List<Reward> rewards = [];
        if (!HasPendingClaim) return Promise.Resolved(rewards);
        BeginGrantSeries();
        rewards.AddRange(ClaimStep());
        SaveAndAnnounce();
        return Promise.Resolved(rewards);
    }

    /// <summary>One for each kind; what can't be read is skipped.</summary>
    public List<Reward> GetPendingRevealRewards()
    {
        List<Reward> rewards = [];
        foreach (string entry in PendingReveal.Split('|'))
        {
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
        int last = StepCount - 1;
        ClaimedSteps = last;
        ConsumedInvites = config.GetCumulativeTarget(last - 1);
        ForgetLocalProgress(shownStep: last);
        SaveAndAnnounce();
        return Math.Max(0, config.GetCumulativeTarget(last) - TotalInvites);
    }

    public void ResetClaimsForDebug()
    {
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

    static int Count(string key) => Math.Max(0, Foundation.Config.Get(key, 0));

    static void BeginGrantSeries()
    {
        if (Foundation.Config.Get(GrantSeriesKey, "").Length == 0) Foundation.Config.Set(GrantSeriesKey, GrantIds.New());
    }

    static void QueueReveal(IReadOnlyList<Reward> rewards)
    {
        var entries = rewards.Where(static reward => reward.Amount > 0).Select(static reward => $"{reward.Type}:{reward.Amount}");
        PendingReveal = string.Join('|', PendingReveal.Length > 0 ? entries.Prepend(PendingReveal) : entries);
    }

    void NotifyUnlockIfNeeded()
    {
        if (m_unlockNotified || !IsUnlocked || !AnalyticsManager.IsFullyReady) return;
        m_unlockNotified = true;
        if (UnlockSeen) return;
        Foundation.Config.Set(UnlockSeenKey, true, ConfigFlags.Synced);
        TalvenAnalytics.SendEvent(new InviteFriendsUnlockedAnalyticsEvent(UnlockLevel, PlayerLevel));
    }

    void SaveAndAnnounce()
    {
        GlobalSave.SaveToDisk();
        Listeners.Notify(Changed);
    }

    InviteFriendsConfig.Entry? FindStep(int index) =>
        Config is { } config && config.IsStepIndexValid(index) ? config.GetStep(index) : null;

    List<Reward> ReadRewards(InviteFriendsConfig.Entry step)
    {
        List<Reward> rewards = [];
        foreach (var entry in step.Rewards)
        {
            string name = string.IsNullOrWhiteSpace(entry?.Type) ? "<empty>" : entry.Type;
            if (Enum.TryParse(name, ignoreCase: true, out GameResourceType type) && RewardTypes.IsPrize(type))
                rewards.Add(new Reward(type, entry!.Amount));
            else if (m_warnedRewardTypes.Add(name))
                Log.Warning($"{LogTag} Unknown reward type '{name}'; its step waits for a config fix.");
        }

        return rewards;
    }

    /// <summary>
    /// Resets the consumed invitations when the account or the condition changes, since friends are then counted from zero.
    /// </summary>
    void EnsureClaimBasis(string? condition)
    {
        string playerId = PlayerSaveService.OwnerId;
        if (string.IsNullOrWhiteSpace(playerId) || string.IsNullOrWhiteSpace(condition) || m_basis == (playerId, condition)) return;
        m_basis = (playerId, condition);

        string basis = $"{playerId}|{condition}", stored = Foundation.Config.Get(ClaimBasisKey, "");
        if (stored == basis) return;
        Foundation.Config.Set(ClaimBasisKey, basis, ConfigFlags.Synced);
        if (stored.Length == 0 || ConsumedInvites < 1) return;
        ConsumedInvites = Math.Min(ConsumedInvites, BonusInvites);
        Log.Message($"{LogTag} Claim basis changed ({stored} -> {basis}); step progress restarts at {ConsumedInvites}, "
            + "claimed steps kept.");
        SaveAndAnnounce();
    }

    IReadOnlyList<Reward> ClaimStep()
    {
        int step = ClaimedSteps;
        var rewards = GetStepRewards(step);
        var transaction = EconomyTransaction.For(EconomySources.Event(Key), PaymentMethod.Free)
            .WithSourceId(step).WithGrant($"{Foundation.Config.Get(GrantSeriesKey, "")}-{step}");
        using (TimedRewards.DeferActivation()) EconomyService.Instance.Grant(rewards, transaction);
        ConsumedInvites += GetStepSize(step);
        ClaimedSteps = step + 1;
        TalvenAnalytics.SendEvent(
            new InviteFriendRewardClaimedAnalyticsEvent(Config!, PlayerSaveService.OwnerId, step, TotalInvites, rewards));
        return rewards;
    }

    /// <summary>Drops the device-only progress when the counters are replaced.</summary>
    void ForgetLocalProgress(int shownStep)
    {
        PendingReveal = "";
        AutoOpenShownForReachedSteps = -1;
        Foundation.Config.Set(GrantSeriesKey, "");
        SetShownProgress(shownStep, 0);
    }

    /// <summary>A step as the bar shows it.</summary>
    public readonly record struct StepView(
        int Index, int Target, int Progress, bool Complete, IReadOnlyList<Reward> Rewards, int ChestType);
}

/// <summary>What has opened the screen. The names are reported.</summary>
public enum InviteFriendsOpenSource
{
    MenuButton,
    Tutorial,
    PendingClaims,
}
