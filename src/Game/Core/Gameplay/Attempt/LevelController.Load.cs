using Core.Boosters;
using Core.Events;
using Core.LiveOps.DailyTask;
using Core.LiveOps.DartNight;
using Core.LiveOps.DorvoChoiceOffer;
using Core.Lives;
using Core.Stats;
using Core.UI;
using Foundation.Audio;
using Foundation.Haptics;

namespace Core.Gameplay;

/// <summary>
/// Loading a level. After every await, a load must check the attempt's id: a newer load, a stop or a quit may have happened
/// meanwhile.
/// </summary>
public sealed partial class LevelController
{
    /// <summary>Pause after the first frames, before work that can wait.</summary>
    const float DeferredWorkDelay = 0.1f;

    /// <summary>The field of view at which the background has its own size.</summary>
    const float BackgroundFov = 30;

    const int StreakForMoves = 5, StreakMoves = 3;

    /// <summary>Lets a load that waits before its attempt has an id check whether it is still wanted.</summary>
    int m_loadNumber;

    string? m_preLevelSessionId;

    /// <param name="onReadyToReveal">Called when the level is ready behind the loading screen.</param>
    public async Promise LoadLevelAsync(int level, Action? onReadyToReveal = null)
    {
        int load = ++m_loadNumber;
        m_loadStartedAt = ForegroundNow();
        AnnounceLoad(level);
        ClearAttempt();
        if (m_currentLevel != null)
        {
            m_currentLevel.Owner.Destroy();
            await Promise.Yield();
            await Promise.Yield();
            if (load != m_loadNumber) return;
        }

        m_currentLevel = InstantiateLevel(level);
        if (m_currentLevel == null)
        {
            // An empty scene would leave the player with nothing to do.
            if (UIController.Instance != null) UIController.Instance.ReturnToMainMenu();
            return;
        }

        var built = m_currentLevel;
        SetUpSurroundings(built, level);
        BeginAttempt(built, level);
        string session = SessionId!;
        await Promise.Wait(DeferredWorkDelay);
        if (HasEnded(session)) return;

        await WarmUpBoosters(level);
        if (HasEnded(session)) return;

        MarkLevelReadyToShow();
        onReadyToReveal?.Invoke();
        await LoadingScreen.WaitUntilHiddenAsync();
        if (HasEnded(session)) return;

        if (ObstacleTutorialController.Instance != null)
            await ObstacleTutorialController.Instance.MaybeShowForLevel(level, built);
        if (HasEnded(session)) return;

        if (m_stagePreviewPrepared) await RunStagePreviewAsync(built);
        else if (built.IsMultiStage) await ParkNextStageAsync(built);
        if (HasEnded(session)) return;

        AppPerformanceMonitor.StartMonitoring("gameplay");
        await GrantWinStreakMoves();
        if (HasEnded(session)) return;

        if (TutorialController.Instance != null) TutorialController.Instance.TryShowTutorial(level);
        StartCurrentStage();
        if (!EndStageIfCleared()) await OpenPlay();
    }

    /// <summary>The attempt was decided or replaced during the wait.</summary>
    bool HasEnded(string session) => session != SessionId || m_success || m_fail;

    static void AnnounceLoad(int level)
    {
        if (MusicService.HasInstance) MusicService.Instance.PlayAsync("gameplay").Forget();
        if (DartNightService.HasInstance) DartNightService.Instance.OnLevelStarted();
        if (DorvoChoiceOfferService.HasInstance) DorvoChoiceOfferService.Instance.OnLevelStarted(level);
        RemoteLevels.OnLevelStarted(level);
        if (DailyTaskService.HasInstance) DailyTaskService.Instance.DiscardInLevelCounters();
        Service.EventManager.SendEvent(new LevelStartedEvent());
    }

    void ClearAttempt()
    {
        lastLevelState = LastPlayedLevelState.Unknown;
        StopWaitingForEnd();
        CancelStageTransition();
        SessionId = null;
        ClearEffects();
        if (BallController.Instance != null) BallController.Instance.ClearBalls();
        if (BoosterManager.Instance != null)
        {
            BoosterManager.Instance.SettlePendingUse();
            BoosterManager.Instance.Disarm();
            BoosterManager.Instance.ResetFreeUses();
        }

        ClearInfiniteMoves();
    }

    static void ClearEffects()
    {
        Vfx.ClearAll();
        BarrageBomb.ClearAll();
        HapticPlayer.StopAll();
    }

    /// <summary>Sets up the arena, the stages and the camera for a level that has just been built.</summary>
    void SetUpSurroundings(Level level, int number)
    {
        level.Owner.Name = $"Level_{number}";
        ApplyLighterGameplay();
        var background = GameplayBackgroundController.Instance;
        if (background != null) background.Apply(level.ArenaDifficulty, level.BackgroundIndex);
        if (CannonVariants.Instance != null) CannonVariants.Instance.ApplyFloor(level.ArenaDifficulty);
        if (UIController.Instance != null) UIController.Instance.RefreshGameplayDifficulty();
        BeginStages(level);
        m_camera = ResolveGameplayCamera();
        SetUpStageTrain(level);
        FitCameraFovToTables(level);
        if (m_camera != null) ScaleBackground(m_camera.FieldOfView);
        ConfigureBottomDeadZone(level);
    }

    void BeginAttempt(Level level, int number)
    {
        m_completedObstacles = 0;
        MovesRemaining = level.MoveCount;
        m_success = m_fail = m_failPending = false;
        ResumePhysicsAfterFail();
        ResetMovesAnalytics();
        if (LifeService.HasInstance) LifeService.Instance.BeginLevel();
        if (StatsService.HasInstance) StatsService.Instance.BeginLevel(number);
        PhysicsPerformanceManager.NotifyLevelStart();
        if (ShouldPreviewStages(level)) PrepareStagePreview(level);
        m_levelNumber = number;
        SessionId = NewGameGuid();
        BeginAttemptAnalytics();
        SendLevelStart();
    }

    static string NewGameGuid()
    {
        string session;
        try { session = CommonAnalyticsValues.SessionId; }
        catch (Exception) { session = CommonAnalyticsValues.LocalSessionId; }
        return $"{session}_{RandomString.GenerateUpperCaseAlphaNumeric(5)}";
    }

    /// <summary>Behind the loading screen nobody sees the boosters being prepared.</summary>
    async Promise WarmUpBoosters(int level)
    {
        var boosters = BoosterManager.Instance;
        if (boosters == null) return;
        boosters.PrewarmFor(Level);
        int attempt = StatsService.HasInstance ? StatsService.Instance.AttemptNumber : -1;
        string line = $"[BoosterWarmup] Level {level} attempt {attempt}: ";
        if (!LoadingScreen.IsVisible) m_log.Log(line + "skipped, no loading cover to hide behind.");
        else if (!boosters.ShouldWarmUp(level, attempt))
            m_log.Log(line + "skipped by the gate (early level or not the first attempt).");
        else
        {
            m_log.Log(line + "warming every booster asset up behind the loading cover.");
            using (LoadingScreen.Hold()) await boosters.WarmUpAsync(m_camera, Owner.Scene);
        }
    }

    async Promise GrantWinStreakMoves()
    {
        if (m_winStreakVariable == null) return;
        if (!WinStreakFeature.Enabled)
        {
            if (m_winStreakVariable.Value != 0) m_winStreakVariable.Value = 0;
            return;
        }

        if (m_winStreakVariable.Value < StreakForMoves) return;
        var animator = UIController.Instance != null ? UIController.Instance.WinStreakAnimator : null;
        if (animator != null)
        {
            await animator.GiveMoveRewardWithAnim();
            return;
        }

        GrantBonusMoves(StreakMoves, "win_streak", Economy.PaymentMethod.Free);
        m_log.LogWarning("Win-streak reward animation skipped because UIController/WinStreakAnimator is missing; "
            + $"applied +{StreakMoves} moves directly.");
    }

    /// <summary>Everything may have fallen before the player could shoot.</summary>
    bool EndStageIfCleared()
    {
        if (m_completedObstacles == 0 || !CurrentStageCleared) return false;
        if (HasNextStage) BeginStageTransition();
        else if (m_completedObstacles >= m_totalObstacles) TriggerSuccess();
        return true;
    }

    /// <summary>Runs the pre-level boosters, then lets the player shoot.</summary>
    async Promise OpenPlay()
    {
        m_preLevelSessionId = SessionId;
        var cannon = BallController.Instance;
        if (BoosterManager.Instance != null) await BoosterManager.Instance.RunPreLevelAsync(cannon, PreLevelStillOpen);
        if (!PreLevelStillOpen() || cannon == null) return;
        cannon.SetEnabled(true);
        cannon.ResetEverything();
    }

    bool PreLevelStillOpen() => m_preLevelSessionId == SessionId && !m_success && !m_fail && !IsStageTransitionRunning;
}
