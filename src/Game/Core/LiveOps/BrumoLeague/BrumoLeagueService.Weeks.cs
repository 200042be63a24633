using Core.Economy;
using Core.UI;
using Engine.Maths;

namespace Core.LiveOps.BrumoLeague;

/// <summary>Joining and settling a week, and the demotions for weeks that the player has missed.</summary>
public sealed partial class BrumoLeagueService
{
    IProgressOfferSchedule? m_schedule;
    (BrumoLeagueBundleDto? Doc, int DebugMinutes) m_scheduleSource;

    /// <summary>0 while a week can be joined.</summary>
    public long TimeUntilNextWeekMs => Window switch
    {
        { Active: false } next => Math.Max(0, next.StartMs - NowMs),
        var running => IsTooLateFor(running) || !running.IsAfter(State.LastStartMs) ? Math.Max(0, running.NextStartMs - NowMs) : 0,
    };

    ProgressOfferWindow Window => (m_schedule ??= BrumoLeagueConfig.GetSchedule()).Resolve(NowMs);

    /// <summary>Between two windows the schedule names only the next, so the period is measured from within that one.</summary>
    long SchedulePeriodMs
    {
        get
        {
            long startMs = Window.StartMs;
            return m_schedule!.Resolve(startMs).NextStartMs - startMs;
        }
    }

    string? RunningWeekId => Window is { Active: true } window ? WeekId(window.StartMs) : null;

    /// <summary>A week that has begun keeps its end.</summary>
    public void ApplyScheduleUpdate()
    {
        ReadSchedule();
        TickAndNotify();
    }

    protected override void TickLifecycle()
    {
        if (m_scheduleSource != BrumoLeagueConfig.ScheduleSource) ApplyScheduleUpdate();
        if (!MeetsUnlockLevel && !HasLobby) State.AwaitingSinceMs = 0;
        if (!IsUnlocked) return;

        EnsurePlayerName();
        if (!State.Settled && IsWeekOver) SettleWeek();
        if (!State.Settled) SettleAwaitedWeeks();
        if (State.Settled) WatchPendingResult();
        if (!State.Settled) EnsureLobby();
    }

    static string WeekId(long startMs) => $"bl_{startMs}";

    static bool IsTooLateFor(ProgressOfferWindow window) => window.EndMs - NowMs < BrumoLeagueConfig.MinRemainingMs;

    static void EnsurePlayerName()
    {
        if (PlayerProfile.Name.Length > 0) return;
        string[] names = BrumoLeagueConfig.BotNames;
        PlayerProfile.Name = names[Rng.Shared.Below(names.Length)];
        GlobalSave.SaveToDisk();
    }

    void ReadSchedule() => (m_schedule, m_scheduleSource) = (BrumoLeagueConfig.GetSchedule(), BrumoLeagueConfig.ScheduleSource);

    void EnsureLobby()
    {
        if (HasActiveLobby || LiveOpsSessionPhase.HoldsWindowStart(QueueKey) || !IsFeatureEnabled || !MeetsUnlockLevel) return;
        if (!BrumoLeagueConfig.AutoEnroll || !BrumoLeagueOnlineGate.IsOnline || !LiveOpsAssetService.IsReady(FeatureKey)) return;
        if (Window is not { Active: true } window || !window.IsAfter(State.LastStartMs)) return;

        if (IsTooLateFor(window)) NoteAwaitingWeek(window);
        else StartWeek(window);
    }

    /// <summary>The week that the player came too late for isn't held against them.</summary>
    void NoteAwaitingWeek(ProgressOfferWindow window)
    {
        if (!EverEnrolled || State.AwaitingSinceMs != 0) return;
        State.AwaitingSinceMs = window.EndMs;
        Save();
    }

    void StartWeek(ProgressOfferWindow window)
    {
        ApplySeedTierIfUnenrolled();
        bool isReturn = State.Excluded;
        if (isReturn) (State.Excluded, State.InactivityDemotions) = (false, 0);

        State.ClearWeek();
        (State.EventId, State.StartMs, State.EndMs, State.AwaitingSinceMs) =
            (WeekId(window.StartMs), window.StartMs, window.EndMs, 0);
        State.League = BrumoLeagueConfig.CaptureLeagueSnapshot(Tier);
        State.RankRewards = BrumoLeagueConfig.CaptureRankRewardSnapshot(Tier);
        State.Scoring = BrumoLeagueConfig.CaptureScoringSnapshot();
        BrumoLeagueLobby.GenerateBots(State, Tier, State.EventId, PlayerProfile.Name);
        RefreshSimulation();

        var parameters = StartParams(State, EverEnrolled ? null : SeededLeagueId());
        (State.EverEnrolled, State.AnalyticsStartSent, m_currentLeague.Value) = (true, true, (int)Tier + 1);
        (State.UnlockStartPending, State.UnlockCompletedLevel) = (false, 0);
        (State.MissedWeeksForNextStart, State.InactivityForNextStart, State.FromLeagueForNextStart) = (0, 0, -1);
        Save();
        ReportStart(parameters, isReturn ? "return" : "auto");
        RaiseChanged();
    }

    /// <summary>The lobby stays in the state, for the final table.</summary>
    void SettleWeek()
    {
        BrumoLeagueLobby.Simulate(State, EndMs);
        var (from, wasExcluded) = (Tier, State.Excluded);
        int rank = HasParticipated ? BrumoLeagueLobby.GetPlayerRank(State) : 0;
        State.PendingRewards = HasParticipated ? BrumoLeagueConfig.CopyRewards(GetRankReward(rank)) : [];
        if (HasParticipated) ApplyRank(rank);
        else ApplyInactiveWeeks(1);

        var earned = Tier;
        int missed = CountMissedWeeks(EndMs);
        ApplyInactiveWeeks(missed);
        RecordResult(from, rank, BrumoLeagueResultStage.EventScreen);
        State.ResultRewardsFirst = earned > from && Tier < earned;
        Save();
        ReportCompleted(missed, wasExcluded);
        RaiseChanged();
    }

    /// <summary>Weeks that passed while the player had no lobby.</summary>
    void SettleAwaitedWeeks()
    {
        int missed = State.AwaitingSinceMs > 0 && !HasLobby ? CountMissedWeeks(State.AwaitingSinceMs) : 0;
        if (missed < 1) return;

        var from = Tier;
        State.AwaitingSinceMs += missed * SchedulePeriodMs;
        ApplyInactiveWeeks(missed);
        State.MissedWeeksForNextStart += missed;
        State.InactivityForNextStart = State.InactivityDemotions;
        if (State.FromLeagueForNextStart < 0) State.FromLeagueForNextStart = (int)from;
        if (Tier == from)
        {
            Save();
            return;
        }

        State.PendingRewards = [];
        RecordResult(from, rank: 0, BrumoLeagueResultStage.FinishPopup);
        SaveAndNotify();
    }

    void ApplyRank(int rank)
    {
        State.InactivityDemotions = 0;
        State.Tier = BrumoLeagueLobby.ResolveZone(State, rank) switch
        {
            BrumoLeagueOutcome.RankUp => BrumoLeagueTiers.Promote(Tier),
            BrumoLeagueOutcome.RankDown => BrumoLeagueTiers.Demote(Tier),
            _ => Tier,
        };
    }

    /// <summary>
    /// Each inactive week costs a tier, until the player is at the bottom or has missed so many in a row that they are excluded.
    /// </summary>
    void ApplyInactiveWeeks(int count)
    {
        for (int i = 0; i < count && !State.Excluded; i++)
        {
            State.Tier = BrumoLeagueTiers.Demote(Tier);
            State.InactivityDemotions = CanDemote ? State.InactivityDemotions + 1 : 0;
            State.Excluded = CanDemote && State.InactivityDemotions >= BrumoLeagueConfig.MaxInactivityDemotions;
        }
    }

    /// <summary>The whole periods between that moment and the start of the present window.</summary>
    int CountMissedWeeks(long settledEndMs) =>
        (int)Math.Clamp((Window.StartMs - settledEndMs) / SchedulePeriodMs, 0, BrumoLeagueConfig.MaxCatchUpWeeks);

    /// <param name="rank">0 if the player took no part.</param>
    void RecordResult(BrumoLeagueTier from, int rank, BrumoLeagueResultStage firstStage)
    {
        State.ClearResult();
        (State.ResultFromTier, State.ResultToTier, State.ResultOutcome) = (from, Tier, BrumoLeagueTiers.ResolveOutcome(from, Tier));
        (State.FinalRank, State.ResultByInactivity, State.ResultPoints) = (rank, rank == 0, Points);
        (State.Settled, State.ResultStage, State.ResultPendingSinceMs) = (true, firstStage, NowMs);
        State.PendingRewardsGrantId = HasPendingRewards ? GrantIds.New() : null;
    }
}
