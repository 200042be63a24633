using Core.Events;
using Core.Gameplay;
using Core.LiveOps;
using Core.Notifications;
using Core.UI;
using DorvoBrumo.Ads;
using Engine.UI;

namespace Core;

/// <summary>The flow from the end of a win's celebration to the next level or the menu.</summary>
public sealed partial class UIController
{
    public const string WellDoneHideSource = "WellDone";

    /// <summary>Where the menu's bars slide in from after a win.</summary>
    public const UIEdge RevealedEdges = UIEdge.Top | UIEdge.Right | UIEdge.Left;

    [Authored] MenuFlow m_wellDoneSequence = null!;
    [Authored] MenuFlow m_levelWinCollectSequence = null!;
    [Authored] float m_wellDoneRevealSeconds = 1;
    [Authored] float m_wellDoneChromeSlideSeconds = 0.5f;

    /// <summary>Up to this won level, Continue leads to the next one instead of the menu.</summary>
    [Authored] int m_showPlayPopupAfterLevelLimit = 10;

    /// <summary>The same with <see cref="WellDoneFeature"/> on.</summary>
    [Authored] int m_wellDoneShowPlayPopupAfterLevelLimit = 18;

    WonLevel m_won;
    bool m_wellDoneFlowRunning, m_wellDoneContinuePressed;

    /// <summary>Version of the latest flow; an older flow stops when a newer one or a reset has changed it.</summary>
    int m_wellDoneRunId;

    public bool IsMenuRevealInProgress { get; private set; }

    public int ShowPlayPopupAfterLevelLimit =>
        WellDoneFeature.Enabled ? m_wellDoneShowPlayPopupAfterLevelLimit : m_showPlayPopupAfterLevelLimit;

    /// <summary>Prepares the screen that Continue will lead to.</summary>
    public void PrepareContinue(int wonLevel)
    {
        if (wonLevel <= 1) LoadingScreen.PrepareNext();
        else if (LeadsToNextLevel(wonLevel)) PlayPopup.Prepare();
        else
        {
            Canvases.Prepare(MainUI);
            Canvases.Prepare(NavigationBar);
        }
    }

    /// <summary>Takes the won level away and queues the success popup.</summary>
    public void ShowWellDone(bool interstitialOnContinue)
    {
        var level = LevelController.Instance;
        m_won = level != null
            ? new WonLevel(
                level.CompletedLevel, level.CurrentDifficulty, level.RewardGrantedThisWin, level.LastGameGuid,
                interstitialOnContinue)
            : new WonLevel(Math.Max(1, PlayerLevel.Value - 1), LevelDifficulty.Normal, 0, null, interstitialOnContinue);
        QuitPopup.Close();
        LeaveLevel();
        HideGameplayWorld();
        CanvasModeHandler.ForceApplyAll();
        if (!TryQueue(m_wellDoneSequence, WellDoneSequence.Instance)) RunWellDoneFlowAsync().Forget();
    }

    /// <summary>Shows the success popup, waits for its Continue and follows it.</summary>
    public async Promise RunWellDoneFlowAsync()
    {
        int run = ++m_wellDoneRunId;
        (m_wellDoneFlowRunning, m_wellDoneContinuePressed) = (true, false);
        try
        {
            // A popup that is gone can't be continued from, so that counts as a Continue.
            LevelSuccessUI.Show();
            while (run == m_wellDoneRunId && !m_wellDoneContinuePressed && LevelSuccessUI.IsShown)
                await Promise.YieldBeforeLateUpdate();
            if (run == m_wellDoneRunId && this != null) await HandleWellDoneContinueAsync();
        }
        finally
        {
            if (run == m_wellDoneRunId) m_wellDoneFlowRunning = false;
        }
    }

    public void OnSuccessContinueClicked()
    {
        m_wellDoneContinuePressed = true;
        if (m_wellDoneFlowRunning) return;
        Log.Error("OnSuccessContinueClicked with no Well Done flow running");
        HandleWellDoneContinueAsync().Forget();
    }

    /// <summary>Flies the won coins and points to their counters.</summary>
    /// <param name="asSequence">As a flow of the menu's queue, instead of at once.</param>
    public void PlayCoins(bool asSequence)
    {
        if (!asSequence || !TryQueue(m_levelWinCollectSequence, LevelWinCollectSequence.Instance))
            LevelWinCollectSequence.PlayNowAsync().Forget();
    }

    static bool TryQueue(MenuFlow host, ArmedSequence flow)
    {
        host.Graft(flow);
        flow.Arm();
        return MainSequenceService.Instance.Enqueue(host);
    }

    bool LeadsToNextLevel(int wonLevel) => wonLevel == 1 || wonLevel <= ShowPlayPopupAfterLevelLimit;

    async Promise HandleWellDoneContinueAsync()
    {
        // A video on the success popup may have added coins.
        if (LevelController.Instance != null) m_won = m_won with { Coins = LevelController.Instance.RewardGrantedThisWin };
        int run = m_wellDoneRunId, level = m_won.Level;
        // If these fail, the player must still get off the success popup, whose button is used up.
        Log.Guard(() => NotificationService.Instance.OnLevelCompleted(level));
        Log.Guard(() => RequestReviewIfDue(level));
        Scenes.Unload(GameplayCameraSwitch.SceneName);
        if (LeadsToNextLevel(level))
        {
            if (level == 1)
            {
                StartLevel(isFromLevel: true, showLoadingScreen: true);
            }
            else
            {
                LevelSuccessUI.Close();
                ShowPlayPopup(true, isFromLevel: true);
            }

            PlayLevelEndRewardsAsync(asSequence: false).Forget();
            return;
        }

        // On the first levels the success popup has flown the coins itself, since no menu follows it.
        RewardCoinCollector.PendingReward = m_won.Coins;

        await PlayLevelEndRewardsAsync(asSequence: true);
        if (run == m_wellDoneRunId) await RevealMainMenuAsync();
    }

    /// <summary>An interstitial, if one is due, comes before the coins fly.</summary>
    async Promise PlayLevelEndRewardsAsync(bool asSequence)
    {
        bool isPlayed = false;
        Log.Guard(RewardCoinCollector.HoldPendingDisplay);
        try
        {
            if (!m_won.AllowsInterstitial) Play();
            else AppLovinMaxService.Instance.OnLevelCompleted(m_won.Level, m_won.Difficulty, Play, m_won.GameGuid);
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
            Play();
        }

        while (!isPlayed) await Promise.YieldBeforeLateUpdate();

        void Play()
        {
            if (isPlayed) return;
            isPlayed = true;
            PlayCoins(asSequence);
        }
    }

    /// <summary>The success popup's dim fades while the menu's bars slide in.</summary>
    async Promise RevealMainMenuAsync()
    {
        // The dim may be gone already, and the level button lies under Continue: a double click would skip the win's flows.
        using var blocked = UIInputBlocker.Instance.Block();
        bool wasShown = MainUI.IsActive;
        IsMenuRevealInProgress = true;
        try
        {
            var popup = LevelSuccessUI.Get<SuccessPopup>();
            if (popup != null) popup.PrepareReveal();
            ShowMainMenu(true);
            Service.EventManager.SendEvent(
                new UIAnimateOutRequestEvent { SourceId = WellDoneHideSource, Instant = true, Edges = RevealedEdges });
            CanvasModeHandler.ForceApplyAll();
            Service.EventManager.SendEvent(new UIAnimateInRequestEvent
            {
                SourceId = WellDoneHideSource,
                Duration = m_wellDoneChromeSlideSeconds,
                Edges = RevealedEdges,
            });
            if (!wasShown) AnnounceReturn();
            await (popup != null ? popup.FadeOutDimAsync(m_wellDoneRevealSeconds) : Promise.Wait(m_wellDoneRevealSeconds));
        }
        finally
        {
            LevelSuccessUI.CloseAtOnce(); // it has faded away
            IsMenuRevealInProgress = false;
        }
    }

    /// <summary>What Continue needs to know when the level's scene is gone.</summary>
    readonly record struct WonLevel(int Level, LevelDifficulty Difficulty, int Coins, string? GameGuid, bool AllowsInterstitial);
}
