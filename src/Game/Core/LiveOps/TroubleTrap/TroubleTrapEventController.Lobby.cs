using System.Text;
using Core.LiveOps.Traps;
using Core.UI;
using Engine.Maths;

namespace Core.LiveOps.TroubleTrap;

/// <summary>The plan of a run, and the lobby that follows from it.</summary>
public sealed partial class TroubleTrapEventController
{
    /// <summary>A join or a load brings a new plan, so the plan's identity is all that the cache has to compare.</summary>
    (int[]? Plan, int[]? Steps) m_eliminations;

    public IReadOnlyList<int>? StagePlayerCounts => State.StagePlayerCounts;
    public int FinalWinnerTarget => StagePlayerCounts is [.., var last] ? last : 0;
    public override int WinnersCount => CountWinners(IsWon);

    protected override string? PlanScriptSource => Config.StagePlanScriptSource;

    int PlayersLeft => GetRemainingPlayers(CurrentProgress);

    int[] EliminationSteps
    {
        get
        {
            int[]? plan = State.StagePlayerCounts;
            if (m_eliminations.Steps == null || m_eliminations.Plan != plan)
                m_eliminations = (plan, TrapLobby.BuildEliminationSteps(EventId, plan, Config.BotCount));
            return m_eliminations.Steps;
        }
    }

    /// <summary>An eliminated player still counts at the stages already passed.</summary>
    public override int GetRemainingPlayers(int progress)
    {
        bool isStanding = IsJoined && (!IsEliminated || CurrentProgress >= progress);
        return HasEvent ? TrapLobby.CountRemainingAt(EliminationSteps, progress, isStanding, LobbySize) : LobbySize;
    }

    public List<TrapEntry> GetStepEntries(int previousProgress, int currentProgress) =>
        TroubleTrapLobby.GetStepEntries(EventId, EliminationSteps, Config, previousProgress, currentProgress,
            IsJoined && !IsEliminated && CurrentProgress >= currentProgress, PlayerProfile.Icon, PlayerProfile.Frame);

    public List<TrapEntry> GetWinnerEntries() =>
        TroubleTrapLobby.GetWinnerEntries(EventId, EliminationSteps, IsWon, PlayerProfile.Icon, PlayerProfile.Frame);

    public void LogStagePlan()
    {
        if (StagePlayerCounts is not { Count: > 0 } plan)
        {
            Log.Message($"[TroubleTrap] No stage plan yet (joined={IsJoined}, event={EventId}).");
            return;
        }

        var text = new StringBuilder($"[TroubleTrap] Stage plan ({State.StagePlanSource}, config v{State.ConfigVersion}) from ")
            .Append($"level {State.StartLevel}, event {EventId}: {TrapPlan.Format(plan)}\n");
        for (int step = 1, before = LobbySize; step <= plan.Count; before = plan[step++ - 1])
            text.Append(
                $"  step {step}: {before} -> {plan[step - 1]} players ({EliminationSteps.AsSpan().Count(step)} bots drown)\n");
        text.Append($"  bot survivors {TrapLobby.CountBotWinners(EliminationSteps)}, player progress {State.Progress}, ");
        Log.Message($"{text}remaining now {PlayersLeft}");
    }

    int CountWinners(bool playerWon) => Math.Max(1, TrapLobby.CountBotWinners(EliminationSteps) + (playerWon ? 1 : 0));

    void BuildStagePlan(int startLevel)
    {
        int target = Config.RollFinalWinnerCount(Rng.Shared.Value, State.ConfigVersion);
        string[] levelTypes = ResolveLevelTypes(startLevel);
        try
        {
            State.StagePlayerCounts =
                TroubleTrapStagePlanner.CalculateWithScript(PlanScriptSource, levelTypes, target, LobbySize, RequiredWins);
            State.StagePlanSource = "script";
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException(
                "[TroubleTrap] The stage-plan script failed; this run uses the fallback curve.", exception));
            (State.StagePlayerCounts, State.StagePlanSource) =
                (TrapPlan.BuildFallbackPlan(LobbySize, RequiredWins, target), "fallback");
        }

        Log.Message($"[TroubleTrap] stage plan ({State.StagePlanSource}, config v{State.ConfigVersion}) for levels "
            + $"{startLevel}-{startLevel + RequiredWins - 1} [{string.Join(',', levelTypes)}], "
            + $"target {target}: {TrapPlan.Format(StagePlayerCounts)}");
    }
}
