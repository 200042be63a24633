using System.Collections;
using Core.Boosters;
using Core.Events;
using Core.Stats;
using Core.UI;
using Engine.Loop;
using Foundation.Haptics;

namespace Core.Gameplay;

/// <summary>Runs one attempt at a level after the other, from loading it to its end, and decides what happens next.</summary>
sealed class AttemptRunner
{
    /// <summary>Pause after the first frames, before work that can wait.</summary>
    const float DeferredWorkDelay = 0.1f;

    readonly LevelController m_controller;
    readonly LevelBuilder m_builder;
    readonly SettleWatch m_settling;
    readonly StageBodies m_bodies = new();
    readonly PhysicsHold m_physics = new();
    readonly LevelOpening m_opening;

    Routine? m_settleRoutine;

    /// <summary>Lets a load that waits before its attempt has an id check whether it is still wanted.</summary>
    int m_loadNumber;

    public AttemptRunner(LevelController level)
    {
        var view = level.View;
        m_controller = level;
        (m_settling, m_builder) = (new SettleWatch(level), new LevelBuilder(level));
        Transition = new StageTransition(level, Stages, m_bodies, view);
        Preview = new StagePreview(level, Stages, m_bodies, view);
        Reports = new AttemptReports(level, Stages);
        m_opening = new LevelOpening(level, Stages, view);
        Outcome = new AttemptOutcome(level, Reports);
    }

    /// <summary>The last toy of a stage has been cleared; carries the stage's number.</summary>
    public event Action<int>? StageCleared;

    public AttemptState State { get; private set; }

    public bool IsDecided => State is AttemptState.Won or AttemptState.Lost;

    public Level? CurrentLevel
    {
        get => m_controller.CurrentLevel;
        private set => m_controller.CurrentLevel = value;
    }

    /// <summary>The number that it is played as.</summary>
    public int LevelNumber { get; private set; }

    /// <summary>Where the level came from.</summary>
    public LevelOrigin Origin => m_builder.Origin;

    public LevelStages Stages => m_controller.Stages;

    public StageTransition Transition { get; }

    public StagePreview Preview { get; }

    /// <summary>Shots are free now.</summary>
    public bool HasInfiniteMoves => !IsDecided && InfiniteMoves.IsActive;

    public AttemptReports Reports { get; }

    public AttemptOutcome Outcome { get; }

    InfiniteMoves InfiniteMoves => m_controller.InfiniteMoves;

    /// <summary>
    /// After every await, a load must check the attempt's id: a newer load, a stop or a quit may have happened meanwhile.
    /// </summary>
    /// <param name="onReadyToReveal">Called when the level is ready behind the loading screen.</param>
    public async Promise LoadAsync(int level, Action? onReadyToReveal = null)
    {
        int load = ++m_loadNumber;
        Reports.Clock.BeginLoad();
        LevelOpening.Announce(level);
        ClearAttempt();
        if (CurrentLevel != null)
        {
            CurrentLevel.Owner.Destroy();
            await Promise.Yield();
            await Promise.Yield();
            if (load != m_loadNumber) return;
        }

        CurrentLevel = m_builder.InstantiateLevel(level);
        if (CurrentLevel == null)
        {
            // An empty scene would leave the player with nothing to do.
            if (UIController.Instance != null) UIController.Instance.ReturnToMainMenu();
            return;
        }

        var built = CurrentLevel;
        built.Owner.Name = $"Level_{level}";
        m_controller.ApplyTableFriction(built);
        Preview.Forget();
        m_bodies.Forget();
        m_opening.SetUpSurroundings(built);
        BeginAttempt(built, level);
        string session = CurrentAttempt.Id!;
        await Promise.Wait(DeferredWorkDelay);
        if (HasEnded(session)) return;

        await m_opening.WarmUpBoosters(level);
        if (HasEnded(session)) return;

        Reports.Clock.MarkLevelReadyToShow();
        onReadyToReveal?.Invoke();
        await LoadingScreen.WaitUntilHiddenAsync();
        if (HasEnded(session)) return;

        if (ObstacleTutorialController.Instance != null)
            await ObstacleTutorialController.Instance.MaybeShowForLevel(level, built);
        if (HasEnded(session)) return;

        if (Preview.IsPrepared) await ShowStages(built);
        else if (built.IsMultiStage) await Preview.ParkNextStageAsync(built);
        if (HasEnded(session)) return;

        AppPerformanceMonitor.StartMonitoring("gameplay");
        if (TutorialController.Instance != null) TutorialController.Instance.TryShowTutorial(level);
        StartCurrentStage();
        // Everything may have fallen before the player could shoot.
        if (!EndStageIfDone()) await OpenPlay(session);
    }

    /// <summary>The attempt was decided or replaced during the wait.</summary>
    bool HasEnded(string session) => session != CurrentAttempt.Id || IsDecided;

    void ClearAttempt()
    {
        LevelController.lastLevelState = LastPlayedLevelState.Unknown;
        State = AttemptState.None;
        StopWaitingForEnd();
        CancelStageTransition();
        AttemptService.Instance.End(EndCause.Dropped);
        ClearEffects();
        if (BallController.Instance != null) BallController.Instance.ClearBalls();
        if (BoosterManager.Instance != null)
        {
            BoosterManager.Instance.SettlePendingUse();
            BoosterManager.Instance.Disarm();
            BoosterManager.Instance.ResetFreeUses();
        }

        InfiniteMoves.Clear();
    }

    static void ClearEffects()
    {
        Vfx.ClearAll();
        BarrageBomb.ClearAll();
        HapticPlayer.StopAll();
    }

    void BeginAttempt(Level level, int number)
    {
        m_controller.MovesRemaining = level.MoveCount;
        State = AttemptState.Loading;
        m_physics.ResumePhysicsAfterFail();
        Reports.ResetMovesAnalytics();
        AttemptService.Instance.Begin(number);
        PhysicsPerformanceManager.NotifyLevelStart();
        if (Preview.ShouldPreviewStages(level, StatsService.Instance.AttemptNumber)) Preview.PrepareStagePreview(level);
        LevelNumber = number;
        Reports.BeginAttemptAnalytics();
        Reports.SendLevelStart();
    }

    async Promise ShowStages(Level level)
    {
        Reports.Clock.OnStagePreviewStarted();
        await Preview.RunStagePreviewAsync(level);
        if (level == CurrentLevel) Reports.Clock.OnStagePreviewFinished();
    }

    /// <summary>Runs the pre-level boosters, then lets the player shoot.</summary>
    async Promise OpenPlay(string session)
    {
        var cannon = BallController.Instance;
        if (BoosterManager.Instance != null) await BoosterManager.Instance.RunPreLevelAsync(cannon, PreLevelStillOpen);
        if (!PreLevelStillOpen() || cannon == null) return;
        cannon.SetEnabled(true);
        cannon.ResetEverything();
        ArenaSound.PlayStart();
        if (UIController.Instance != null) UIController.Instance.LevelSuccessLogoUI.Prepare();

        bool PreLevelStillOpen() => !HasEnded(session) && !Transition.IsRunning;
    }

    /// <summary>Called once for each launched ball.</summary>
    /// <param name="freeShot">Takes no move.</param>
    public void NotifyMoveUsed(bool freeShot)
    {
        if (IsDecided) return;
        Reports.CountShot();
        if (TutorialController.Instance != null) TutorialController.Instance.HideTutorial();
        if (!HasInfiniteMoves)
        {
            if (!freeShot) SpendMove();
        }
        else if (InfiniteMoves.IsPending || !Transition.IsRunning) InfiniteMoves.OnShot();
    }

    /// <inheritdoc cref="LevelInPlay.NotifyGroundHit"/>
    public void NotifyGroundHit(Obstacle obstacle)
    {
        if (IsDecided) return;
        Stages.CompletedObstacles++;
        Reports.CountHit();
        LevelListeners.Tell(listener => listener.OnObstaclesCleared(obstacle.Type, 1));
        // What falls before a stage is in play decides nothing yet. While more moves are offered, only the end of the level does.
        if (State is AttemptState.Playing or AttemptState.Settling || State == AttemptState.OutOfMoves && !Stages.HasNext)
            EndStageIfDone();
    }

    /// <summary>The next stage has arrived: the player may shoot again, unless everything has been decided on the way.</summary>
    void OpenStage()
    {
        if (State != AttemptState.Loading)
        {
            InfiniteMoves.Resume();
            return;
        }

        StartCurrentStage();
        if (EndStageIfDone()) return;
        if (m_controller.MovesRemaining <= 0 && !HasInfiniteMoves) BeginSettling();
        else LetShoot();
    }

    static void LetShoot()
    {
        if (BallController.Instance == null) return;
        BallController.Instance.SetEnabled(true);
        BallController.Instance.ResetBall();
    }

    void StartCurrentStage()
    {
        State = AttemptState.Playing;
        Reports.StartCurrentStage();
    }

    void SpendMove()
    {
        m_controller.MovesRemaining--;
        Reports.CountMove();
        LevelListeners.Tell(static listener => listener.OnMoveUsed());
        if (m_controller.MovesRemaining > 0) return;
        if (BallController.Instance != null) BallController.Instance.SetEnabled(false);
        BeginSettling();
    }

    /// <summary>Moves on to the next stage or wins the level, if nothing is left to shoot at.</summary>
    bool EndStageIfDone()
    {
        if (!Stages.IsDone) return false;
        if (!Transition.IsRunning) Listeners.Notify(StageCleared, Stages.Index + 1);
        if (Stages.HasNext) BeginStageTransition();
        else TriggerSuccess();
        return true;
    }

    void BeginStageTransition()
    {
        if (Transition.IsRunning) return;
        StopSettling();
        State = AttemptState.Loading;
        if (BallController.Instance != null) BallController.Instance.SetEnabled(false);
        Reports.SendStageCleared();
        InfiniteMoves.Pause();
        Transition.Begin(OpenStage);
    }

    void CancelStageTransition()
    {
        Transition.Cancel();
        Level.ReleaseMotion();
        InfiniteMoves.Resume();
        Preview.Forget();
        m_bodies.Forget();
    }

    /// <summary>The moves are spent. What still falls may win, so more are offered only once the world has come to rest.</summary>
    void BeginSettling()
    {
        StopSettling();
        State = AttemptState.Settling;
        m_settleRoutine = m_controller.StartRoutine(WaitForSettleThenFail());
    }

    void StopSettling()
    {
        if (m_settleRoutine != null) m_settleRoutine.Stop();
        m_settleRoutine = null;
    }

    IEnumerator WaitForSettleThenFail()
    {
        float elapsed = 0, settledFor = 0;
        LevelController.lastLevelState = LastPlayedLevelState.Lose;
        m_settling.Begin();
        while (State == AttemptState.Settling && m_controller.MovesRemaining <= 0 && elapsed < m_controller.MaxSettleTime)
        {
            elapsed += Time.Delta;
            bool isSettled = elapsed >= m_controller.MinSettleDelay && m_settling.IsWorldAtRest(Stages.Obstacles);
            settledFor = isSettled ? settledFor + Time.Delta : 0;
            if (settledFor >= m_controller.SettleHoldTime) break;
            yield return null;
        }

        if (State != AttemptState.Settling) yield break;
        // A late payment may have brought some.
        if (m_controller.MovesRemaining > 0) GoOn();
        else OfferMoreMoves();
    }

    void OfferMoreMoves()
    {
        State = AttemptState.OutOfMoves;
        Reports.SendLevelEnd(LevelEndReason.OutOfMoves);
        m_physics.PausePhysicsForFail();
        if (UIController.Instance != null) UIController.Instance.ShowAddMoves(true);
        else
            Log.Warning(
                "[LevelController] Out of moves with no UIController (direct playtest): level stopped — Y restarts the level.");
    }

    /// <summary>A fuse has burnt on behind the offer and cleared the level.</summary>
    void WithdrawOffer()
    {
        m_physics.ResumePhysicsAfterFail();
        if (UIController.Instance != null) UIController.Instance.ShowAddMoves(false);
    }

    /// <summary>The player continues. The moves have already been granted.</summary>
    public void Continue(in MovesPurchasedEvent evt)
    {
        Reports.PlayOn.SendPlayOnContinue(evt);
        Reports.PlayOn.CountContinue(evt, Stages.ObstaclesLeft);
        if (State != AttemptState.OutOfMoves) return;
        Reports.Clock.EnterPhase(LevelPhase.Gameplay);
        Reports.PlayOn.IsStopOpen = false;
        m_physics.ResumePhysicsAfterFail();
        GoOn();
    }

    /// <summary>There are moves again.</summary>
    void GoOn()
    {
        State = AttemptState.Playing;
        if (!EndStageIfDone()) LetShoot();
    }

    /// <summary>The player declined to continue, or leaves the level.</summary>
    public void Lose(EndCause cause)
    {
        if (IsDecided || CurrentAttempt.Id == null) return;
        if (cause == EndCause.GivenUp) Reports.SendLevelEnd(LevelEndReason.Quit);
        Freeze();
        Outcome.Lose(cause);
    }

    /// <summary>The level that was lost or left stands still behind the screens.</summary>
    public void Freeze()
    {
        Abandon();
        LevelController.lastLevelState = LastPlayedLevelState.Lose;
        m_physics.PausePhysicsForFail();
    }

    void Abandon()
    {
        State = AttemptState.Lost;
        StopWaitingForEnd();
        if (BallController.Instance != null) BallController.Instance.SetEnabled(false);
    }

    /// <summary>Takes the level away.</summary>
    public void StopLevel()
    {
        m_loadNumber++;
        StopWaitingForEnd();
        CancelStageTransition();
        AttemptService.Instance.End(EndCause.Dropped);
        State = AttemptState.None;
        m_physics.ResumePhysicsAfterFail();
        ClearEffects();
        if (BallController.Instance != null) BallController.Instance.ClearBalls();
        if (CurrentLevel != null) CurrentLevel.Owner.Destroy();
        CurrentLevel = null;
    }

    /// <summary>Discards the attempt without a result, because the player's progress is being replaced.</summary>
    public void AbandonForReset()
    {
        m_loadNumber++;
        AttemptService.Instance.End(EndCause.Dropped);
        Abandon();
    }

    public void ForceSuccess()
    {
        if (IsDecided || State == AttemptState.OutOfMoves || CurrentAttempt.Id == null) return;
        Stages.CompletedObstacles = Stages.TotalObstacles;
        TriggerSuccess();
    }

    public void ForceFail()
    {
        if (IsDecided) return;
        Reports.SendLevelEnd(LevelEndReason.OutOfMoves);
        Lose(EndCause.Lost);
    }

    void TriggerSuccess()
    {
        if (State == AttemptState.OutOfMoves) WithdrawOffer();
        State = AttemptState.Won;
        LevelController.lastLevelState = LastPlayedLevelState.Win;
        if (BallController.Instance != null) BallController.Instance.SetEnabled(false);
        Outcome.Win(m_controller.RewardConfig);
    }

    void StopWaitingForEnd()
    {
        StopSettling();
        Outcome.CancelSuccessScreen();
    }

    /// <summary>The scene closes. The physics must run again, or the next level would stand still.</summary>
    public void Close()
    {
        m_loadNumber++;
        AttemptService.Instance.End(EndCause.Dropped);
        CancelStageTransition();
        m_physics.ResumePhysicsAfterFail();
    }
}
