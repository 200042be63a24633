using Core.Analytics.LiveOps;
using Core.Economy;
using Core.LiveOps.Traps;
using Core.Shop.Data;
using Core.UI;
using Engine.Maths;

namespace Core.LiveOps.TowerTrap;

/// <summary>A run from its join to its pay, and its crowd.</summary>
public sealed partial class TowerTrapEventController
{
    (int[]? Plan, int[] Steps) m_drops = (null, []);

    public string? RunId => State.RunId;
    public override int ListeningOrder => 40;
    public override bool IsJoined => State.Joined;
    public override bool IsEliminated => EndsInFall;
    public override int CurrentProgress => Progress;
    public int Progress => IsJoined ? Math.Clamp(State.Progress, 0, RequiredWins) : 0;
    public int ShownProgress => Math.Clamp(State.ShownProgress, 0, Progress);
    public bool FallShown => IsJoined && State.FallShown;
    public override bool IsRunAtStake => TowerTrapRules.IsRunAtStake(State, Now, RequiredWins);
    public TowerTrapRunOutcome? Outcome => TowerTrapRules.OutcomeOf(State, Now, RequiredWins);
    public bool HasPendingWin => Outcome == TowerTrapRunOutcome.Won;
    public bool EndsInFall => Outcome is TowerTrapRunOutcome.Lost or TowerTrapRunOutcome.TimedOut;
    public bool HasOwedHops => ShownProgress < Progress;

    public override bool NeedsLevelResolve => !NeedsTimeoutResolve && (HasOwedHops || Outcome != null);
    public bool NeedsTimeoutResolve => Outcome == TowerTrapRunOutcome.TimedOut;
    public override int WinnersCount => Math.Max(1, BotWinners + (HasPendingWin ? 1 : 0));
    public override int RewardAmount => TrapPlan.RewardShare(GrandPrizePot, WinnersCount);

    int BotWinners => TrapLobby.CountBotWinners(DropSteps);
    TrapEntry Player => new(true, PlayerProfile.Icon, PlayerProfile.Frame, EndsInFall ? Progress + 1 : TrapLobby.Never);

    int[] DropSteps => m_drops.Plan == State.StepPlayerCounts ? m_drops.Steps
        : (m_drops = (State.StepPlayerCounts, TrapLobby.BuildEliminationSteps(RunId, State.StepPlayerCounts, LobbySize - 1))).Steps;

    public override int GetRemainingPlayers(int progress) => State.StepPlayerCounts == null ? LobbySize
        : TrapLobby.CountRemainingAt(DropSteps, progress, IsJoined && Player.IsAliveAt(progress), LobbySize);

    /// <summary>The player, then the bots in the order of their crowd.</summary>
    public IEnumerable<TrapEntry> GetStationCrowd(int station) => TrapLobby.CrowdOrder(RunId, DropSteps.Length)
        .Select(bot => TrapLobby.MakeBotEntry(RunId, bot, DropSteps)).Prepend(Player)
        .Where(entry => station < entry.EliminationStep);

    /// <summary>Who stands on each spot of each station; spot 0 is the player's.</summary>
    public TrapEntry?[][] GetStationSpots(int botSlots, TowerTrapCrowdSettings crowd)
    {
        int[] drops = TowerTrapLobby.BuildVisibleDrops(RunId, State.StepLevelTypes ?? [], crowd);
        int[][] stations =
            TowerTrapLobby.BuildStationSlots(RunId, DropSteps, RequiredWins, drops, botSlots, crowd.NoRefillStations);
        return [.. stations.Select(Spots)];

        TrapEntry?[] Spots(int[] slots, int station) => !IsJoined ? new TrapEntry?[botSlots + 1] :
        [
            station < Player.EliminationStep ? Player : null,
            .. slots.Select(bot => bot < 0 ? (TrapEntry?)null : TrapLobby.MakeBotEntry(RunId, bot, DropSteps)),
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

    public override void OnLevelWon(int completedLevel)
    {
        if (!IsRunAtStake) return;
        PendingCollectProgress ??= State.Progress;
        State.Progress++;
        if (HasPendingWin) (State.RewardGrantId, State.RunEndSent) = (GrantIds.New(), true);
        Save();
        SendWin(completedLevel);
        RaiseChanged();
    }

    public override void OnLevelFailed(FailCause cause)
    {
        if (!IsRunAtStake) return;
        State.Eliminated = State.RunEndSent = true;
        Save();
        SendRunEnded("lost", StageParams().Add("cause", FailCauseName(cause)).Add("players_left", GetRemainingPlayers(Progress)));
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

    /// <summary>Ends a decided run. A win is paid in the same step of the save.</summary>
    public bool SettleRun()
    {
        if (Outcome is not { } outcome) return false;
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

    void GrantReward()
    {
        Reward[] rewards = [new(GameResourceType.Coin, RewardAmount)];
        State.CoinsWon = int.CreateSaturating((long)State.CoinsWon + RewardAmount);
        Pay(rewards, StepId, State.CycleId, State.RewardGrantId ??= GrantIds.New());
        LiveOpsAnalytics.StepCompleted(AnalyticsContext, StepId, StageIndex, StepType, isAutoClaim: true, rewards,
            State.RewardGrantId, StageParams().Add("winners", WinnersCount));
    }

    void BuildStepPlan()
    {
        int winners = Config.RollWinnerCount(StageIndex, Rng.Shared.Value), first = Math.Max(1, PlayerLevel - Progress);
        State.StepLevelTypes = ResolveLevelTypes(first);
        string origin = "script";
        try
        {
            State.StepPlayerCounts =
                TowerTrapStepPlan.CalculateWithScript(Config.StepPlanScriptSource, State.StepLevelTypes, winners, LobbySize);
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException(
                "[TowerTrap] The step-plan script failed; this run uses the built-in curve.", exception));
            (State.StepPlayerCounts, origin) = (TrapPlan.BuildFallbackPlan(LobbySize, RequiredWins, winners), "fallback");
        }

        Log.Message($"[TowerTrap] Step plan from the {origin} for levels {first}-{first + RequiredWins - 1} "
            + $"[{string.Join(',', State.StepLevelTypes)}], {winners} winners: {TrapPlan.Format(State.StepPlayerCounts)}");
    }
}
