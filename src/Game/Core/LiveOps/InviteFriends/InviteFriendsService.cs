/*
 * Decides when the invitation ladder is open to the player, and records which parts of its
 * introduction were seen. Each update runs Tick, which checks the claim basis and then the unlock
 * notice, but only with a document present and the player save settled. Changed is raised when the
 * document is replaced, the referral state changes, the save is reset or progress is saved through
 * SaveAndAnnounce. Progress on the ladder lives in synced settings, while what the bar last showed
 * stays on the device and is forgotten at a save reset.
 */
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using DorvoBrumo.Referrals;
using DorvoBrumo.Referrals.Analytics;
using static Foundation.Config;

namespace Core.LiveOps.InviteFriends;

/// <summary>Bring a Pal: a ladder of rewards, climbed by invited friends who have won enough levels. It needs a server.</summary>
public sealed partial class InviteFriendsService : Service<InviteFriendsService>, ILiveOpsFeature, IPlayerSaveReloadable,
    ISyncedSettings
{
    public const string Key = "invite_friends";
    const string LogTag = "[InviteFriendsService]";
    const string IntroSeenKey = "invite_friends_intro_seen", UnlockSeenKey = "invite_friends_unlock_seen";
    const string ShownStepKey = "invite_friends_shown_step", ShownProgressKey = "invite_friends_shown_progress";

    [Authored] IntVariable m_currentLevel = null!;

    InviteFriendsConfig? m_cachedConfig;
    /// <summary>
    /// Spares the check on later ticks; a save reset clears it, since the loaded save may not have
    /// seen the unlock.
    /// </summary>
    bool m_unlockNotified;

    public event Action? Changed;

    /// <summary>Until then the counters may be about to be replaced, so nothing is claimed or compared.</summary>
    public static bool IsPlayerSaveSettled =>
        PlayerSaveService.Instance is var save && !save.IsResetting && !save.IsSwitchResetPending
        && save.LocalSaveTimestamp != DateTime.MinValue;

    public override int ExecutionOrder => -30;

    public InviteFriendsConfig? Config => InviteFriendsConfig.Current;

    public string FeatureKey => Key;

    public LiveOpsButtonId ButtonId => new("InviteFriends", LiveOpsButtonGroup.PinnedBottomOffer, 10);

    /// <summary>
    /// A key that is written with ConfigFlags.Synced belongs in this list. The shown step, the
    /// reveal queue and the grant series are left out, as they hold for one device.
    /// </summary>
    public IEnumerable<string> SyncedKeys =>
    [
        IntroSeenKey, UnlockSeenKey, ClaimedStepsKey, ConsumedInvitesKey, BonusInvitesKey, ClaimBasisKey,
        InviteFriendsWelcomeState.ShownKey,
    ];

    public bool IsFeatureEnabled => Config != null && InviteFriendsFeature.Enabled && BackendService.Instance.IsConfigured;

    /// <summary>
    /// Without a document no ordinary level reaches this, so the feature stays locked.
    /// </summary>
    public int UnlockLevel => Config?.UnlockLevel ?? int.MaxValue;

    public int PlayerLevel => m_currentLevel.Value;

    public bool IsUnlocked => IsFeatureEnabled && PlayerLevel >= UnlockLevel;

    public bool IsTeaserCandidate => IsFeatureEnabled && !IsUnlocked;

    public bool HasActiveEvent => IsUnlocked && !IsLadderComplete;

    public long RemainingMs => 0;

    /// <summary>
    /// Waits for the save to settle, because the seen mark may only arrive with it; asking earlier
    /// could show the introduction twice.
    /// </summary>
    public bool NeedsIntro => IsUnlocked && IsPlayerSaveSettled && !Get(IntroSeenKey, false);

    public bool UnlockSeen => Get(UnlockSeenKey, false);

    /// <summary>The steps that the open screen has shown as claimed; -1 while it is closed.</summary>
    public int PopupCollectedSteps { get; set; } = -1;

    /// <summary>The reached steps for which the screen last opened by itself.</summary>
    public int AutoOpenShownForReachedSteps { get; set; } = -1;

    public override void OnCreate()
    {
        // Taken here so that the first tick doesn't announce a document that was already there.
        m_cachedConfig = Config;
        ReferralService.Instance.StateChanged += () => Changed?.Invoke();
        ReferralService.Instance.ReferrerProfileUpdated += static _ =>
            MenuFlows.Enqueue<InviteFriendsWelcomeSequence>(allowInInitialPhase: false);
        ReferralService.Instance.RefereeConditionCompleted += (referee, condition) =>
            TalvenAnalytics.SendEvent(new InviteFriendCompletedReceivedAnalyticsEvent(referee, condition, TotalInvites));
    }

    public override void OnUpdate() => Tick();

    public void Tick()
    {
        var config = Config;
        if (config != null && IsPlayerSaveSettled)
        {
            // May lower the used invitations, so it mustn't run on counters that are about to be
            // replaced.
            EnsureClaimBasis(config.Condition);
            NotifyUnlockIfNeeded();
        }

        if (config == m_cachedConfig) return;
        // Stored before the event is raised, so a listener that ticks again doesn't raise it a
        // second time.
        m_cachedConfig = config;
        Changed?.Invoke();
    }

    /// <summary>
    /// Clearing the basis makes the next tick compare the account with the stored basis again. The
    /// shown step becomes -1, which matches no step, so each bar starts from 0.
    /// </summary>
    public void OnPlayerSaveReset()
    {
        (m_basis, m_unlockNotified) = (default, false);
        ForgetLocalProgress(shownStep: -1);
        Changed?.Invoke();
    }

    public double CalculatePriorityScore() => 0;

    /// <summary>Where the bar stood when the player last saw this step.</summary>
    public int GetShownProgress(int stepIndex) => Get(ShownStepKey, -1) == stepIndex ? Count(ShownProgressKey) : 0;

    /// <summary>
    /// The two values belong together: once another step is stored, GetShownProgress gives 0 for
    /// the old one. Nothing is saved to disk or announced here.
    /// </summary>
    public void SetShownProgress(int stepIndex, int progress)
    {
        Set(ShownStepKey, stepIndex);
        Set(ShownProgressKey, Math.Max(0, progress));
    }

    /// <summary>The one invitation that the introduction gives away.</summary>
    public bool GrantTutorialInvite()
    {
        // The bonus counter is itself the mark that the gift was given, so a second call changes
        // nothing and returns false.
        if (TutorialInviteGranted) return false;
        BonusInvites = 1;
        SaveAndAnnounce();
        return true;
    }

    public void AcknowledgeIntro()
    {
        // A repeated call ends here, so completion is reported once until the mark is reset.
        if (Get(IntroSeenKey, false)) return;
        Set(IntroSeenKey, true, ConfigFlags.Synced);
        TalvenAnalytics.SendEvent(new InviteFriendsTutorialCompleteAnalyticsEvent(PlayerLevel));
        SaveAndAnnounce();
    }

    public void NotifyTutorialStarted() => TalvenAnalytics.SendEvent(new InviteFriendsTutorialStartAnalyticsEvent(PlayerLevel));

    public void NotifyScreenOpened(InviteFriendsOpenSource source) =>
        TalvenAnalytics.SendEvent(new InviteFriendsOpenAnalyticsEvent(this, source));

    public void NotifyScreenClosed(double timeOnScreen, bool shared) =>
        TalvenAnalytics.SendEvent(new InviteFriendsClosedAnalyticsEvent(timeOnScreen, shared, ClaimedSteps, TotalInvites));

    /// <summary>
    /// The bonus invitation stays, so a replayed introduction doesn't give another.
    /// </summary>
    public void ResetIntroForDebug()
    {
        Set(IntroSeenKey, false, ConfigFlags.Synced);
        SaveAndAnnounce();
    }

    /// <summary>
    /// A negative stored number reads as 0.
    /// </summary>
    static int Count(string key) => Math.Max(0, Get(key, 0));

    void NotifyUnlockIfNeeded()
    {
        // Analytics must be ready before anything is marked; otherwise the unlock would be stored
        // as seen and its event not sent later.
        if (m_unlockNotified || !IsUnlocked || !AnalyticsManager.IsFullyReady) return;
        m_unlockNotified = true;
        if (UnlockSeen) return;
        Set(UnlockSeenKey, true, ConfigFlags.Synced);
        // Saved before the event is sent, so a crash in between loses the event instead of sending
        // it again at the next start.
        GlobalSave.SaveToDisk();
        TalvenAnalytics.SendEvent(new InviteFriendsUnlockedAnalyticsEvent(UnlockLevel, PlayerLevel));
    }

    void SaveAndAnnounce()
    {
        // The disk is written first, so listeners react to progress that has already been saved.
        GlobalSave.SaveToDisk();
        Changed?.Invoke();
    }
}
