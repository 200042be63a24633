using Core.Analytics.LiveOps;
using Core.Economy;
using Core.Shop.Data;
using Core.Texts;
using Core.UI;
using DorvoBrumo.Backend;
using Engine.Maths;

namespace Core.LiveOps.DartNight;

/// <summary>
/// Lantern Darts: for a few days, wins in a row earn more and more darts, which climb a track of rewards and a ranking of rivals.
/// A night starts by itself, is settled when its time is up, and makes room for the next once its result is claimed.
/// </summary>
public sealed partial class DartNightService()
    : TimedRoundService<DartNightService, DartNightState>(Key, StateKey, LogTag)
{
    public const string Key = "dart_night";
    public const string LogTag = "[DartNight]", StateKey = "dart_night_state";

    const string StartSeenKey = "dart_night_start_seen";
    const string FirstEventKey = "dart_night_first_event";

    [Authored] IntVariable m_dartNightWins = null!;
    [Authored] DartNightBots m_bots = null!;
    [Authored] DartNightRewardConfig? m_rewardConfig;

    public override LiveOpsButtonId ButtonId => new("DartNight", LiveOpsButtonGroup.MultiplayerEvent, 14);

    public override IEnumerable<string> SyncedKeys => [.. base.SyncedKeys, FirstEventKey, JoinRecoveryKey, StartSeenKey, StreakGuardKey];

    public override bool IsFeatureEnabled => DartNightFeature.Enabled;

    public override int UnlockLevel => DartNightConfig.Settings.UnlockLevel;

    public override bool IsTeaserCandidate => IsFeatureEnabled && !IsUnlocked;

    /// <summary>While the darts are switched off, a night on record waits unseen.</summary>
    public override bool HasEvent => IsFeatureEnabled && base.HasEvent;

    /// <summary>A settled night stays ended, even if the clock is set back.</summary>
    public override long RemainingMs => State.Settled ? 0 : base.RemainingMs;

    public bool HasUnseenResults => HasEvent && State.Settled;

    public bool NeedsStartIntro => IsUnlocked && HasActiveEvent && !IsStartSeen;

    public bool IsFirstEvent => State.HasEvent && Config.Get(FirstEventKey, "") == State.EventId;

    public bool Joined => State.Joined;

    public int ContentVersion => State.ContentVersion;

    /// <summary>The popup with the night's last rewards is open.</summary>
    public bool ResultsClaimPending { get; private set; }

    bool IsStartSeen => Config.Get(StartSeenKey, "") == State.EventId;

    public override void OnCreate()
    {
        DartNightConfig.RewardConfig = m_rewardConfig;
        base.OnCreate();
    }

    public override void OnLateCreate()
    {
        EconomyService.Instance.RegisterApplier(GameResourceType.DartToken, this);
        base.OnLateCreate();
        RecoverFromInterruption();
    }

    public override void OnPlayerSaveReset()
    {
        (LastWinPoints, ResultsClaimPending) = (0, false);
        base.OnPlayerSaveReset();
        RecoverFromInterruption();
    }

    public override double CalculatePriorityScore() =>
        LiveOpsButtonPriority.Score(State.HasEvent ? State.EndMs - State.StartMs : DartNightConfig.DurationMs);

    /// <summary>Only wins after this earn darts.</summary>
    public void Join(string joinMethod)
    {
        Tick();
        if (!HasEvent || Joined) return;
        State.Joined = true;
        Save();
        LiveOpsAnalytics.Joined(Context, joinMethod);
        RaiseChanged();
    }

    public void AcknowledgeStart()
    {
        if (!HasEvent || IsStartSeen) return;
        Config.Set(StartSeenKey, State.EventId, ConfigFlags.Synced);
        GlobalSave.SaveToDisk();
        RaiseChanged();
    }

    public List<DartNightLeaderboard.Entry> GetLeaderboard()
    {
        RefreshSimulation();
        string name = PlayerProfile.Name.Length > 0 ? PlayerProfile.Name : Loc.Get("dart_night.you");
        return DartNightLeaderboard.BuildRanking(State, name, PlayerProfile.Icon, PlayerProfile.Frame);
    }

    public int GetPlayerRank()
    {
        RefreshSimulation();
        return State.Settled ? State.FinalRank : DartNightLeaderboard.GetPlayerRank(State);
    }

    public void BeginResultsClaim() => SetResultsClaimPending(true);

    public void EndResultsClaim() => SetResultsClaimPending(false);

    public void DebugResetEvent()
    {
        (LastWinPoints, ResultsClaimPending, StreakGuard) = (0, false, false);
        ClearEvent();
    }

    protected override void TickLifecycle()
    {
        if (IsEnded && !State.Settled) SettleEvent();
        if (State.HasEvent || !IsUnlocked || LiveOpsSessionPhase.HoldsWindowStart(nameof(DartNightService))) return;
        if (DartNightConfig.Settings.AutoStart) StartNewEvent();
    }

    void StartNewEvent()
    {
        var settings = DartNightConfig.Settings;
        long now = NowMs;
        State = new DartNightState
        {
            EventId = $"dn_{now}",
            StartMs = now,
            EndMs = now + DartNightConfig.DurationMs,
            Steps = settings.CaptureStepSnapshot(),
            RankRewards = settings.CaptureRankRewardSnapshot(),
            Multipliers = [.. settings.Multipliers],
            ContentVersion = settings.ContentVersion,
            AnalyticsStartSent = true,
        };
        if (PlayerProfile.Name.Length == 0) PlayerProfile.Name = BotNames.All[Rng.Shared.Below(BotNames.All.Count)];
        DartNightLeaderboard.GenerateBots(State, settings.BotCount, PlayerProfile.Name);
        RebuildTrack();
        RememberFirstEvent(State.EventId);
        Save();
        LiveOpsAnalytics.Start(Context, StartParams);
        RaiseChanged();
    }

    void SettleEvent()
    {
        (State.FinalRank, State.Settled) = (GetPlayerRank(), true);
        MintGrantIds();
        using (GlobalSave.BeginStep())
        {
            if (State.FinalRank == 1) m_dartNightWins.Value++;
            Save();
        }

        BackendService.Instance.NotifyEventFinalized();
        ReportCompleted();
        RaiseChanged();
    }

    /// <summary>The next night starts at once if it may.</summary>
    void ClearEvent()
    {
        State = new DartNightState();
        RebuildTrack();
        SaveTickAndNotify();
    }

    void RefreshSimulation()
    {
        if (HasEvent) DartNightLeaderboard.Simulate(State, m_bots, NowMs);
    }

    void SetResultsClaimPending(bool isPending)
    {
        if (ResultsClaimPending == isPending) return;
        ResultsClaimPending = isPending;
        RaiseChanged();
    }
}
