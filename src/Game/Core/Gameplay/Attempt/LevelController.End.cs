using System.Collections;
using Core.Economy;
using Core.Events;
using Core.LiveOps;
using Core.Lives;
using Core.Shop.Data;
using Core.Stats;
using DorvoBrumo.Ads;
using DorvoBrumo.Backend.Save;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>The attempt is won, lost, given up or taken away.</summary>
public sealed partial class LevelController
{
    const string SceneName = "Gameplay";

    Routine? m_successUiRoutine;

    /// <summary>The level is won and its scene is still loaded.</summary>
    public bool IsCelebrating => State == AttemptState.Won && Scenes.IsLoaded(SceneName);

    /// <summary>Pays the last reward once more, for an ad.</summary>
    public void GiveDoubleReward() => GiveForAd(LastReward, "2x_level_reward");

    /// <summary>Pays the last reward twice more, for an ad.</summary>
    public void GiveTripleReward() => GiveForAd(2 * LastReward, "3x_level_reward");

    /// <summary>The player is quitting. The confirmation popup updates the lives and the statistics.</summary>
    public void NotifyLevelQuit()
    {
        if (IsDecided || CurrentLevel == null || SessionId == null) return;
        LevelListeners.Tell(static listener => listener.OnLevelLost(FailCause.Quit));
        m_reports.SendLevelEnd(LevelEndReason.Quit);
        SessionId = null;
    }

    /// <summary>The level that was left stands still behind the screens.</summary>
    public void FreezeAfterQuit()
    {
        StopSettling();
        State = AttemptState.Lost;
        lastLevelState = LastPlayedLevelState.Lose;
        LevelListeners.Tell(static listener => listener.OnLevelLeft());
        if (BallController.Instance != null) BallController.Instance.SetEnabled(false);
        StopWorld();
    }

    /// <summary>Takes the level away.</summary>
    public void StopLevel()
    {
        m_loadNumber++;
        LevelListeners.Tell(static listener => listener.OnLevelLeft());
        StopWaitingForEnd();
        CancelStageTransition();
        SessionId = null;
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
        SessionId = null;
        State = AttemptState.Lost;
        StopWaitingForEnd();
        if (BallController.Instance != null) BallController.Instance.SetEnabled(false);
    }

    public void DebugForceSuccess()
    {
        if (IsDecided || State == AttemptState.OutOfMoves || SessionId == null) return;
        m_stages.CompletedObstacles = m_stages.TotalObstacles;
        TriggerSuccess();
    }

    public void DebugForceFail()
    {
        if (IsDecided) return;
        StopWaitingForEnd();
        if (BallController.Instance != null) BallController.Instance.SetEnabled(false);
        m_reports.SendLevelEnd(LevelEndReason.OutOfMoves);
        OnAddMovesFailed();
    }

    public void DebugRestartLevel() => LoadLevelAsync(LevelNumber).Forget();

    void TriggerSuccess()
    {
        State = AttemptState.Won;
        lastLevelState = LastPlayedLevelState.Win;
        using (GlobalSave.BeginStep())
        {
            LifeService.Instance.OnLevelWon();
            StatsService.Instance.OnLevelWon();
            m_reports.SendLevelEnd(LevelEndReason.Success);
            m_reports.TrackLevelEvent("level_complete", Level);
            RecordWin();
            SessionId = null;
        }

        PlayerSaveService.Instance.OnLevelEnded();
        if (BallController.Instance != null) BallController.Instance.SetEnabled(false);
        m_successUiRoutine = StartRoutine(ShowSuccessUiDelayed());
    }

    void RecordWin()
    {
        m_lastWin = new LevelWin
        {
            Level = Level,
            Difficulty = CurrentDifficulty,
            IsFirstTry = StatsService.Instance.AttemptNumber == 1 && m_reports.PlayOn.AddMovesCount == 0,
            AttemptId = SessionId!,
        };
        LevelWinLiveOps.ApplyWin(m_lastWin, m_rewardConfig);
        RewardGrantedThisWin = LastReward;
    }

    IEnumerator ShowSuccessUiDelayed()
    {
        yield return Wait.Seconds(SuccessUiDelay);
        if (UIController.Instance != null) UIController.Instance.ShowSuccessLogo();
        else Log.Message("[LevelController] Level won with no UIController (direct playtest): no success screen to show.");
        m_successUiRoutine = null;
    }

    void GiveForAd(int coins, string sourceId)
    {
        RewardGrantedThisWin += coins;
        EconomyService.Instance.Grant(GameResourceType.Coin, coins, EconomyTransaction.For("level_end_ad", PaymentMethod.Ad)
            .WithSourceId(sourceId).WithGameGuid(LastGameGuid).WithAnnouncement(AnnouncementSource.None));
    }

    void StopWaitingForEnd()
    {
        StopSettling();
        if (m_successUiRoutine != null) m_successUiRoutine.Stop();
        m_successUiRoutine = null;
    }

    void IEventHandler<AddMovesFailedEvent>.OnEventReceived(ref AddMovesFailedEvent evt) => OnAddMovesFailed();

    void OnAddMovesFailed()
    {
        if (IsDecided) return;
        State = AttemptState.Lost;
        StopWorld();
        // Read first: the loss ends the events' runs.
        bool endsEvent = LevelListeners.Any(static listener => listener.EndsWithLostLevel);
        using (GlobalSave.BeginStep())
        {
            LifeService.Instance.OnLevelFailed();
            StatsService.Instance.OnLevelFailed();
            LevelCounters.OnLevelFailed(Level);
            LevelListeners.Tell(static listener => listener.OnLevelLost(FailCause.Fail));
            GlobalSave.SaveToDisk();
        }

        RemoteLevels.ApplyPending();
        var showEnd = ShowLoss(endsEvent);
        AppLovinMaxService.Instance.OnLevelFailed(Level, CurrentDifficulty, showEnd);
        SessionId = null;
    }

    /// <summary>Shows the loss, and returns the action to run after the interstitial ad.</summary>
    Action ShowLoss(bool endsEvent)
    {
        if (UIController.Instance == null)
        {
            Log.Message("[LevelController] Level failed with no UIController (direct playtest): no fail UI to show — Y restarts "
                + "the level.");
            return static () => { };
        }

        if (endsEvent) return static () => { if (UIController.Instance != null) UIController.Instance.ReturnToMainMenu(); };
        UIController.Instance.ShowFailPopup(true);
        return static () => { };
    }
}
