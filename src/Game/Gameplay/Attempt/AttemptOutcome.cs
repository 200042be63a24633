using System.Collections;
using Core.Economy;
using Core.Shop.Data;
using Core.Stats;
using DorvoBrumo.Ads;
using DorvoBrumo.Backend.Save;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>Ends the attempt of the open level, and shows the screen that follows.</summary>
sealed class AttemptOutcome(LevelController controller, AttemptReports reports)
{
    Routine? m_successRoutine;

    public LevelWin? LastWin { get; private set; }

    /// <summary>The coins for the last win so far, with what ads added.</summary>
    public int RewardGranted { get; private set; }

    public void Win(LevelRewardConfig? config)
    {
        reports.SendLevelEnd(LevelEndReason.Success);
        reports.TrackLevelEvent("level_complete", controller.Level);
        LastWin = new LevelWin
        {
            Level = controller.Level,
            Difficulty = controller.CurrentDifficulty,
            IsFirstTry = StatsService.Instance.AttemptNumber == 1 && reports.PlayOn.AddMovesCount == 0,
            AttemptId = CurrentAttempt.Id!,
            Config = config,
        };
        AttemptService.Instance.End(EndCause.Won, LastWin);
        RewardGranted = LastWin.Coins;
        PlayerSaveService.Instance.OnLevelEnded();
        m_successRoutine = controller.StartRoutine(ShowSuccessUiDelayed());
    }

    /// <summary>Pays coins on top of the last win, for an ad.</summary>
    public void GiveForAd(int coins, string sourceId)
    {
        RewardGranted += coins;
        EconomyService.Instance.Grant(GameResourceType.Coin, coins, EconomyTransaction.For("level_end_ad", PaymentMethod.Ad)
            .WithSourceId(sourceId).WithGameGuid(LastWin?.AttemptId).WithAnnouncement(AnnouncementSource.None));
    }

    /// <summary>The level goes away before its success screen came.</summary>
    public void CancelSuccessScreen()
    {
        if (m_successRoutine != null) m_successRoutine.Stop();
        m_successRoutine = null;
    }

    /// <summary>The level is lost or given up.</summary>
    public void Lose(EndCause cause)
    {
        // Read first: the loss ends the events' runs.
        bool endsEvent = LevelListeners.Any(static listener => listener.EndsWithLostLevel);
        string? id = CurrentAttempt.Id;
        AttemptService.Instance.End(cause);
        if (App.QuitRequested) return;
        var (ads, showEnd) = (AppLovinMaxService.Instance, ShowLoss(endsEvent));
        if (cause == EndCause.GivenUp) ads.OnLevelQuit(controller.Level, controller.CurrentDifficulty, showEnd, id);
        else ads.OnLevelFailed(controller.Level, controller.CurrentDifficulty, showEnd, id);
    }

    IEnumerator ShowSuccessUiDelayed()
    {
        yield return Wait.Seconds(controller.SuccessUiDelay);
        if (UIController.Instance != null) UIController.Instance.ShowSuccessLogo();
        else Log.Message("[LevelController] Level won with no UIController (direct playtest): no success screen to show.");
        m_successRoutine = null;
    }

    /// <summary>Shows the loss, and returns the action to run after the interstitial ad.</summary>
    static Action ShowLoss(bool endsEvent)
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
