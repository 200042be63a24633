using Core.Economy;
using Core.Gameplay;
using Core.Shop.Data;
using Core.Texts;
using Core.UI;
using DorvoBrumo.Backend;

namespace Core.LiveOps.BrumoLeague;

/// <summary>
/// Promenade Cup, the weekly league: won levels bring points against a lobby of bots, and the rank at the week's end moves the
/// player up or down eight tiers. This file holds the points, and what the screens read.
/// </summary>
public sealed partial class BrumoLeagueService()
    : LiveOpsService<BrumoLeagueService, BrumoLeagueState>(Key, StateKey, LogTag), IEventAtStake,
        ILevelListener
{
    public const string Key = "brumo_league";
    public const string LogTag = "[BrumoLeague]", StateKey = "brumo_league_state";

    /// <summary>The league's name in the menu's queue.</summary>
    public const string QueueKey = "BrumoLeagueService";

    const string UnlockSeenKey = "brumo_league_unlock_seen";

    [Authored] IntVariable m_currentLeague = null!;
    [Authored] BrumoLeagueTuningConfig? m_tuningConfig;

    public override LiveOpsButtonId ButtonId => new("BrumoLeague", LiveOpsButtonGroup.MultiplayerEvent, 13);

    public override IEnumerable<string> SyncedKeys => [.. base.SyncedKeys, UnlockSeenKey, SeedVersionKey, SeedLeagueKey];

    public override bool IsFeatureEnabled => BrumoLeagueConfig.Enabled;

    public override int UnlockLevel => BrumoLeagueConfig.UnlockLevel;

    /// <summary>A week that has begun is played out even if the unlock level is raised meanwhile.</summary>
    public override bool IsUnlocked => IsFeatureEnabled && (MeetsUnlockLevel || HasLobby || State.HasPendingResult);

    public override bool IsTeaserCandidate => IsFeatureEnabled && !IsUnlocked;

    public override bool HasActiveEvent => HasActiveLobby;

    public override long RemainingMs => HasLobby ? Math.Max(0, EndMs - NowMs) : 0;

    public string WarningType => "BrumoLeague";

    public bool IsAtStake => PointsAtStake > 0;

    public BrumoLeagueTier Tier => State.Tier;

    /// <summary>The old tier, until the player has been told of the new one.</summary>
    public BrumoLeagueTier DisplayTier =>
        ResultStage is BrumoLeagueResultStage.None or BrumoLeagueResultStage.NewLeagueScreen ? Tier : ResultFromTier;

    /// <summary>1 for the lowest tier, 0 while the player is in none.</summary>
    public int CurrentLeague => Math.Max(0, m_currentLeague.Value);

    public string? EventId => State.EventId;

    public int Points => State.Points;

    public long StartMs => State.StartMs;

    public long EndMs => State.EndMs;

    public bool HasLobby => State.HasLobby;

    public bool IsWeekOver => HasLobby && NowMs >= EndMs;

    public bool HasActiveLobby => HasLobby && !IsWeekOver;

    public bool IsAwaitingNextWeek => IsUnlocked && !HasLobby;

    public bool EverEnrolled => State.EverEnrolled;

    public bool HasParticipated => State.Participated;

    public int LobbySize => BrumoLeagueLobby.GetLobbySize(State);

    public int PromoteCount => State.League?.PromoteCount ?? 0;

    public int DemoteCount => State.League?.DemoteCount ?? 0;

    public bool CanPromote => BrumoLeagueTiers.CanPromote(Tier);

    public bool CanDemote => BrumoLeagueTiers.CanDemote(Tier);

    public static string PlayerName => PlayerProfile.Name.Length > 0 ? PlayerProfile.Name : Loc.Get("leaderboard.you");

    /// <summary>What the latest win brought; 0 if it didn't count.</summary>
    public int LastWinPoints { get; private set; }

    public int PointsAtStake =>
        PointsAtStakeFor(LevelController.Instance != null ? LevelController.Instance.CurrentDifficulty : LevelDifficulty.Normal);

    public bool NeedsIntro => IsUnlocked && !State.IntroSeen;

    public bool NeedsWeekStartIntro => IsUnlocked && HasActiveLobby && !HasPendingResult && !NeedsIntro && IsWeekUnseen;

    /// <summary>Changes whenever the bot simulation has advanced.</summary>
    public int SimulationTick
    {
        get
        {
            RefreshSimulation();
            return State.LastSimTick;
        }
    }

    bool MeetsUnlockLevel => PlayerLevel > BrumoLeagueConfig.UnlockAfterLevel;

    bool IsWeekUnseen => HasLobby && State.StartSeenEventId != EventId;

    int ILevelListener.ListeningOrder => 20;

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        HookBackend();
        SetInitialLeagueValue();
    }

    public override void OnPlayerSaveReset()
    {
        base.OnPlayerSaveReset();
        SetInitialLeagueValue();
    }

    public override double CalculatePriorityScore() =>
        HasLobby ? LiveOpsButtonPriority.Score(StartMs, EndMs) : LiveOpsButtonPriority.Score(Window.StartMs, Window.EndMs);

    /// <summary>Wins count before the introduction too, but they aren't shown until then.</summary>
    public int PointsAtStakeFor(LevelDifficulty difficulty) =>
        IsUnlocked && HasActiveLobby && State.IntroSeen ? PointsFor(difficulty) : 0;

    public int PointsFor(LevelDifficulty difficulty) => BrumoLeagueConfig.PointsForWin(State.Scoring, (int)difficulty);

    public List<BrumoLeagueLobby.Entry> GetLobby()
    {
        RefreshSimulation();
        return BrumoLeagueLobby.BuildRanking(State, PlayerName, PlayerProfile.Icon, PlayerProfile.Frame);
    }

    public int GetPlayerRank()
    {
        RefreshSimulation();
        return BrumoLeagueLobby.GetPlayerRank(State);
    }

    public ShopReward[] GetRankReward(int rank) => BrumoLeagueConfig.GetRankReward(State.RankRewards, Tier, rank);

    /// <summary>A win doesn't count for a week that it has only just opened, nor for one that has ended.</summary>
    public void OnLevelWon(int completedLevel, LevelDifficulty difficulty)
    {
        LastWinPoints = 0;
        bool hadLobby = HasLobby;
        NotifyUnlockIfNeeded(completedLevel);
        Tick();
        if (!IsUnlocked || !hadLobby || !HasActiveLobby || State.Settled) return;

        int before = Points;
        (LastWinPoints, State.Participated) = (PointsFor(difficulty), true);
        AddPoints(LastWinPoints);
        BackendService.Instance.NotifyEventWin();
        Save();
        ReportProgress(completedLevel, difficulty, Points - before);
        RaiseChanged();
    }

    void ILevelListener.OnLevelWon(LevelWin win) => OnLevelWon(win.Level, win.Difficulty);

    public void AcknowledgeIntro()
    {
        if (State.IntroSeen) return;
        State.IntroSeen = true;
        Save();
        ReportIntroClosed();
        RaiseChanged();
    }

    public void AcknowledgeWeekStart()
    {
        if (!IsWeekUnseen) return;
        State.StartSeenEventId = EventId;
        SaveAndNotify();
    }

    protected override void OnStateLoaded()
    {
        (BrumoLeagueConfig.Tuning, LastWinPoints) = (m_tuningConfig, 0);
        ReadSchedule();
        State.Repair();
        ApplySeedTierIfUnenrolled();

        // Older versions saved neither a grant id nor that the week was reported.
        bool lacksGrantId = State.Settled && HasPendingRewards && string.IsNullOrEmpty(State.PendingRewardsGrantId);
        bool isUnreported = HasLobby && !State.AnalyticsStartSent;
        if (lacksGrantId) State.PendingRewardsGrantId = GrantIds.New();
        if (isUnreported) State.AnalyticsStartSent = true;
        if (lacksGrantId || isUnreported) Save();
        if (isUnreported) ReportMigratedStart();
    }

    void AddPoints(int amount)
    {
        int points = (int)Math.Clamp((long)Points + amount, 0, BrumoLeagueConfig.MaxPoints);
        if (points > Points) State.PlayerLastProgressMs = NowMs;
        State.Points = points;
        RefreshSimulation();
    }

    void RefreshSimulation()
    {
        if (HasLobby) BrumoLeagueLobby.Simulate(State, Math.Min(NowMs, EndMs));
    }

    void SetInitialLeagueValue()
    {
        if (m_currentLeague.Value == 0) m_currentLeague.Value = (int)Tier + 1;
    }

    void NotifyUnlockIfNeeded(int completedLevel)
    {
        if (!IsFeatureEnabled || completedLevel < BrumoLeagueConfig.UnlockAfterLevel || Config.Get(UnlockSeenKey, false)) return;
        Config.Set(UnlockSeenKey, true, ConfigFlags.Synced);
        (State.UnlockStartPending, State.UnlockCompletedLevel) = (true, completedLevel);
        Save();
    }
}
