/*
 * Takes a level from the request to the first shot: it clears the old attempt, builds the level,
 * sets up its surroundings, opens a new attempt and then waits through warm-up, loading screen,
 * tutorial and stage preview before the cannon is enabled. Two checks stop a load that is no
 * longer wanted. Until the attempt has a session id, the load number is compared; after that,
 * HasEnded compares the id and also looks for a decided attempt. Toys that fall during the waits
 * are counted, and looked at once the stage starts.
 */
using Core.Boosters;
using Core.Economy;
using Core.Events;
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

    /// <summary>
    /// A streak of 4 gives nothing; 5 or more gives 3 moves when they are granted directly.
    /// </summary>
    const int StreakForMoves = 5, StreakMoves = 3;

    /// <summary>Lets a load that waits before its attempt has an id check whether it is still wanted.</summary>
    int m_loadNumber;

    /// <param name="onReadyToReveal">Called when the level is ready behind the loading screen.</param>
    public async Promise LoadLevelAsync(int level, Action? onReadyToReveal = null)
    {
        // If load 4 is waiting for the old level to go and load 5 begins, 4 no longer matches and
        // returns without building a second level.
        int load = ++m_loadNumber;
        m_reports.Clock.BeginLoad();
        AnnounceLoad(level);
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

        // Kept in a local because CurrentLevel may belong to a newer load after an await.
        var built = CurrentLevel;
        SetUpSurroundings(built, level);
        BeginAttempt(built, level);
        // BeginAttempt has just set the id, so it isn't null here.
        string session = SessionId!;
        await Promise.Wait(DeferredWorkDelay);
        if (HasEnded(session)) return;

        await WarmUpBoosters(level);
        if (HasEnded(session)) return;

        m_reports.Clock.MarkLevelReadyToShow();
        onReadyToReveal?.Invoke();
        await LoadingScreen.WaitUntilHiddenAsync();
        if (HasEnded(session)) return;

        if (ObstacleTutorialController.Instance != null)
            await ObstacleTutorialController.Instance.MaybeShowForLevel(level, built);
        if (HasEnded(session)) return;

        if (m_preview.IsPrepared) await ShowStages(built);
        else if (built.IsMultiStage) await m_preview.ParkNextStageAsync(built);
        if (HasEnded(session)) return;

        AppPerformanceMonitor.StartMonitoring("gameplay");
        await GrantWinStreakMoves();
        if (HasEnded(session)) return;

        if (TutorialController.Instance != null) TutorialController.Instance.TryShowTutorial(level);
        // Until now State was Loading, in which NotifyGroundHit counts a fallen toy but doesn't
        // end the stage, so the check has to follow this call.
        StartCurrentStage();
        // Everything may have fallen before the player could shoot.
        if (!EndStageIfDone()) await OpenPlay(session);
    }

    /// <summary>The attempt was decided or replaced during the wait.</summary>
    bool HasEnded(string session) => session != SessionId || IsDecided;

    static void AnnounceLoad(int level)
    {
        LevelListeners.Tell(listener => listener.OnLevelStarted(level));
        RemoteLevels.OnLevelStarted(level);
        Service.EventManager.SendEvent(new LevelStartedEvent());
    }

    void ClearAttempt()
    {
        lastLevelState = LastPlayedLevelState.Unknown;
        State = AttemptState.None;
        StopWaitingForEnd();
        CancelStageTransition();
        // Without an id, an older load that is still waiting fails its next HasEnded check and
        // stops.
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
        LighterGameplay.Apply(level, m_tableMaterial, ref m_lighterTableMaterial);
        var background = GameplayBackgroundController.Instance;
        if (background != null) background.Apply(level.ArenaDifficulty, level.BackgroundIndex);
        MusicService.Instance.PlayAsync(ArenaSound.Music).Forget();
        if (CannonVariants.Instance != null) CannonVariants.Instance.ApplyFloor(level.ArenaDifficulty);
        if (UIController.Instance != null) UIController.Instance.RefreshGameplayDifficulty();
        // Must run before BeginAttempt, which may prepare the new level's preview; forgetting
        // later would drop that preparation.
        m_preview.Forget();
        m_bodies.Forget();
        m_stages.BeginStages(level);
        m_view.ResolveGameplayCamera();
        m_stages.SetUpStageTrain(level);
        m_view.Tilt(level, hasBoosters: Level > 1);
        m_view.Show(level.StageRoot(0));
    }

    void BeginAttempt(Level level, int number)
    {
        MovesRemaining = level.MoveCount;
        State = AttemptState.Loading;
        // The physics mode is global and outlives the destroyed level, so a pause from the last
        // attempt would otherwise carry over into this one.
        m_physics.ResumePhysicsAfterFail();
        m_reports.ResetMovesAnalytics();
        LifeService.Instance.BeginLevel();
        StatsService.Instance.BeginLevel(number);
        PhysicsPerformanceManager.NotifyLevelStart();
        if (m_preview.ShouldPreviewStages(level)) m_preview.PrepareStagePreview(level);
        LevelNumber = number;
        SessionId = NewGameGuid();
        m_reports.BeginAttemptAnalytics();
        m_reports.SendLevelStart();
    }

    /// <summary>
    /// Adds five random characters to the analytics session id, so that attempts within one session
    /// can be told apart, as in "abc_7KQ2Z". If reading that id throws, the local one takes its
    /// place.
    /// </summary>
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
        int attempt = StatsService.Instance.AttemptNumber;
        string line = $"[BoosterWarmup] Level {level} attempt {attempt}: ";
        if (!LoadingScreen.IsVisible) Log.Message("[LevelController] " + line + "skipped, no loading cover to hide behind.");
        else if (!boosters.ShouldWarmUp(level, attempt))
            Log.Message("[LevelController] " + line + "skipped by the gate (early level or not the first attempt).");
        else
        {
            Log.Message("[LevelController] " + line + "warming every booster asset up behind the loading cover.");
            // The hold lasts until the warm-up has finished, and is released even if it throws.
            using (LoadingScreen.Hold()) await boosters.WarmUpAsync(GameplayCamera, Owner.Scene);
        }
    }

    async Promise GrantWinStreakMoves()
    {
        if (m_winStreakVariable == null) return;
        if (!WinStreakFeature.Enabled)
        {
            // With the feature off, the streak is dropped, so it can't pay out if the feature
            // comes back. Zero isn't written again.
            if (m_winStreakVariable.Value != 0) m_winStreakVariable.Value = 0;
            return;
        }

        // The streak itself isn't reset here, so a longer one qualifies again at the next load.
        if (m_winStreakVariable.Value < StreakForMoves) return;
        var animator = UIController.Instance != null ? UIController.Instance.WinStreakAnimator : null;
        if (animator != null)
        {
            // This path returns before GrantBonusMoves, so the moves have to come from the
            // animation; granting them here too would give them twice.
            await animator.GiveMoveRewardWithAnim();
            return;
        }

        GrantBonusMoves(StreakMoves, "win_streak", PaymentMethod.Free);
        Log.Warning("[LevelController] Win-streak reward animation skipped because UIController/WinStreakAnimator is missing; "
            + $"applied +{StreakMoves} moves directly.");
    }

    async Promise ShowStages(Level level)
    {
        m_reports.Clock.OnStagePreviewStarted();
        await m_preview.RunStagePreviewAsync(level);
        // The preview may outlast its level; its end must not be put down to the clock of a newer
        // load.
        if (level == CurrentLevel) m_reports.Clock.OnStagePreviewFinished();
    }

    /// <summary>Runs the pre-level boosters, then lets the player shoot.</summary>
    async Promise OpenPlay(string session)
    {
        var cannon = BallController.Instance;
        // The check is passed along so that the boosters can ask during their run, and is asked
        // again afterwards because the attempt or the stage may have ended meanwhile.
        if (BoosterManager.Instance != null) await BoosterManager.Instance.RunPreLevelAsync(cannon, PreLevelStillOpen);
        if (!PreLevelStillOpen() || cannon == null) return;
        cannon.SetEnabled(true);
        cannon.ResetEverything();
        ArenaSound.PlayStart();

        bool PreLevelStillOpen() => !HasEnded(session) && !IsStageTransitionRunning;
    }
}
