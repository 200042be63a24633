using Core.Analytics.LiveOps;
using Core.Economy;
using Core.LiveOps.DailyTask;
using Core.Shop.Data;
using Core.Gameplay;
using Core.UI;
using Engine.Maths;

namespace Core.LiveOps.TowerTrap;

/// <summary>A run from its join to its pay, and its crowd.</summary>
public sealed partial class TowerTrapEventController
{
    (int[]? Plan, int[] Steps) m_drops = (null, []);

    public string? RunId => State.RunId;
    public bool IsJoined => State.Joined;
    public int Progress => IsJoined ? Math.Clamp(State.Progress, 0, RequiredWins) : 0;
    public int ShownProgress => Math.Clamp(State.ShownProgress, 0, Progress);
    public bool FallShown => IsJoined && State.FallShown;
    public bool IsRunAtStake => TowerTrapRules.IsRunAtStake(State, Now, RequiredWins);
    public TowerTrapRunOutcome? Outcome => TowerTrapRules.OutcomeOf(State, Now, RequiredWins);
    public bool HasPendingWin => Outcome == TowerTrapRunOutcome.Won;
    public bool EndsInFall => Outcome is TowerTrapRunOutcome.Lost or TowerTrapRunOutcome.TimedOut;
    public bool HasOwedHops => ShownProgress < Progress;

    /// <summary>The screen has hops or an outcome to show.</summary>
    public bool IsResolvePending => HasOwedHops || Outcome != null;
    public int WinnersCount => Math.Max(1, BotWinners + (HasPendingWin ? 1 : 0));
    public int RewardAmount => TowerTrapRules.RewardShare(GrandPrizePot, WinnersCount);

    /// <summary>The progress before the wins that the menu button hasn't shown yet.</summary>
    public int? PendingCollectProgress { get; set; }

    int BotWinners => DropSteps.Count(static step => step == TowerTrapLobby.Never);
    TowerTrapLobby.Entry Player => new(true, PlayerProfile.Icon, PlayerProfile.Frame, EndsInFall ? Progress + 1 : TowerTrapLobby.Never);

    int[] DropSteps => m_drops.Plan == State.StepPlayerCounts ? m_drops.Steps
        : (m_drops = (State.StepPlayerCounts, TowerTrapLobby.BuildDropSteps(RunId, State.StepPlayerCounts, LobbySize - 1))).Steps;

    public int GetPlayersLeft(int progress) => State.StepPlayerCounts == null ? LobbySize
        : DropSteps.Count(step => step > progress) + (IsJoined && progress < Player.DropStep ? 1 : 0);

    /// <summary>The player, then the bots in the order of their crowd.</summary>
    public IEnumerable<TowerTrapLobby.Entry> GetStationCrowd(int station) => TowerTrapLobby.CrowdOrder(RunId, DropSteps.Length)
        .Select(bot => TowerTrapLobby.BotEntry(RunId, bot, DropSteps)).Prepend(Player).Where(entry => station < entry.DropStep);

    /// <summary>Who stands on each spot of each station; spot 0 is the player's.</summary>
    public TowerTrapLobby.Entry?[][] GetStationSpots(int botSlots, int noRefillStations)
    {
        int[] drops = TowerTrapLobby.BuildVisibleDrops(RunId, State.StepLevelTypes ?? []);
        return [.. TowerTrapLobby.BuildStationSlots(RunId, DropSteps, RequiredWins, drops, botSlots, noRefillStations).Select(Spots)];

        TowerTrapLobby.Entry?[] Spots(int[] slots, int station) => !IsJoined ? new TowerTrapLobby.Entry?[botSlots + 1] :
        [
            station < Player.DropStep ? Player : null,
            .. slots.Select(bot => bot < 0 ? (TowerTrapLobby.Entry?)null : TowerTrapLobby.BotEntry(RunId, bot, DropSteps)),
        ];
    }

    public bool Join(JoinSource source)
    {
        if (!IsUnlocked || !TowerTrapRules.StartRun(State, Now, Config.StageCount)) return false;
        BuildStepPlan();
        (State.RunPot, State.RunConfigVersion) = (Config.GetGrandPrizePot(StageIndex), TowerTrapConfig.ConfigVersion);
        PendingCollectProgress = null;
        Save();
        SendJoin(source);
        RaiseChanged();
        return true;
    }

    public void OnLevelWon(int completedLevel)
    {
        if (!IsRunAtStake) return;
        PendingCollectProgress ??= State.Progress;
        State.Progress++;
        if (HasPendingWin) (State.RewardGrantId, State.RunEndSent) = (GrantIds.New(), true);
        Save();
        SendWin(completedLevel);
        RaiseChanged();
    }

    public void OnLevelFailed(FailCause cause)
    {
        if (!IsRunAtStake) return;
        State.Eliminated = State.RunEndSent = true;
        Save();
        string name = cause switch { FailCause.Quit => "quit", FailCause.AbruptQuit => "abrupt_quit", _ => "fail" };
        SendRunEnded("lost", StageParams().Add("cause", name).Add("players_left", GetPlayersLeft(Progress)));
        RaiseChanged();
    }

    /// <summary>All wins so far count as shown on the tower.</summary>
    public void MarkShownProgress()
    {
        if (!HasOwedHops) return;
        State.ShownProgress = Progress;
        Save();
    }

    public void MarkFallShown()
    {
        State.FallShown = IsJoined;
        Save();
    }

    /// <summary>Ends a decided run. A win is paid in the same step of the save, and stays owed while nobody can pay it.</summary>
    public bool SettleRun()
    {
        if (Outcome is not { } outcome || (HasPendingWin && !EconomyService.HasInstance)) return false;
        using (GlobalSave.BeginStep())
        {
            if (HasPendingWin && RewardAmount > 0) GrantReward();
            TowerTrapRules.SettleRun(State, outcome, Now, Config.LostRetryCooldownMs);
            Save();
        }
        TickDay();
        RaiseChanged();
        return true;
    }

    static string LevelType(int level) =>
        LevelDifficultyResolver.Resolve(level) switch { LevelDifficulty.Hard => "H", LevelDifficulty.SuperHard => "SH", _ => "N" };

    void GrantReward()
    {
        Reward[] rewards = [new(GameResourceType.Coin, RewardAmount)];
        State.CoinsWon = int.CreateSaturating((long)State.CoinsWon + RewardAmount);
        EconomyService.Instance.Grant(rewards, EconomyTransaction.For(EconomySources.Event(FeatureKey), PaymentMethod.Auto)
            .WithSourceId(StepId).WithLiveOps(FeatureKey, State.CycleId).WithGrant(State.RewardGrantId ??= GrantIds.New())
            .WithAnnouncement(AnnouncementSource.ResultClaim));
        LiveOpsAnalytics.StepCompleted(
            Context, StepId, StageIndex, StepType, isAutoClaim: true, rewards, State.RewardGrantId, StageParams().Add("winners", WinnersCount));
    }

    void BuildStepPlan()
    {
        int winners = Config.RollWinnerCount(StageIndex, Rng.Shared.Value), first = Math.Max(1, PlayerLevel - Progress);
        try
        {
            State.StepLevelTypes = [.. Enumerable.Range(first, RequiredWins).Select(LevelType)];
            State.StepPlayerCounts = TowerTrapStepPlan.CalculateWithScript(Config.StepPlanScriptSource, State.StepLevelTypes, winners, LobbySize);
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException("[TowerTrap] The step-plan script failed; this run uses the built-in curve.", exception));
            State.StepPlayerCounts = TowerTrapStepPlan.Build(LobbySize, RequiredWins, winners);
        }
    }
}
