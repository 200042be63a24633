using Core.Boosters;
using Core.Gameplay;
using Core.Gameplay.UI;
using Core.LiveOps;
using Core.Lives;
using Core.UI;
using DorvoBrumo.IAP;
using Engine.Loop;
using Foundation.Audio;

namespace Core;

/// <summary>The screens of a level that goes badly, and of lives and boosters that ran out.</summary>
public sealed partial class UIController
{
    /// <summary>Closing the window again so soon is the second half of a double click, and no answer yet.</summary>
    const float DoubleClickSeconds = 0.5f;

    [Authored] SfxAsset? m_failSfx;

    /// <summary>When the player last closed the window.</summary>
    double m_closeTime;

    /// <summary>The <see cref="TryAgainPopup"/>, with which a lost level ends.</summary>
    public ScreenSlot LevelFailUI { get; } = new("features/try-again/TryAgain");

    public ScreenSlot QuitPopup { get; } = new("features/try-again/Quit");

    public ScreenSlot AddMovesUI { get; } = new("features/add-moves/AddMoves");

    public ScreenSlot AddLivesUI { get; } = new("features/lives/AddLives");

    public ScreenSlot PurchaseBoosterUI { get; } = new("features/booster-popups/PurchaseBooster");

    public ScreenSlot UseBoosterUI { get; } = new("features/booster-popups/UseBooster") { ClosesWithAll = false };

    public ScreenSlot EventWarningLoseUI { get; } = new("features/event-warnings/EventWarningLose");

    public ScreenSlot EventWarningQuitUI { get; } = new("features/event-warnings/EventWarningQuit");

    /// <summary>The player has closed the window, and the program ends once the level is given up.</summary>
    public bool IsClosing { get; private set; }

    /// <summary>Asks whether the player wants to leave the running level.</summary>
    /// <param name="isClosing">And the game with it.</param>
    public bool AskToQuit(bool isClosing = false)
    {
        IsClosing = isClosing;
        return QuitPopup.Show();
    }

    /// <summary>
    /// Closing the window in a level costs a life, too, so it asks first. Whoever closes it again, or while another screen says what
    /// is at stake, means it.
    /// </summary>
    bool MayClose()
    {
        double lastTime = m_closeTime;
        m_closeTime = Time.UnscaledNow;
        if (LevelController.SessionId == null) return true;
        bool isAsked = IsAsking(QuitPopup) || IsAsking(EventWarningQuitUI)
            || (EventWarningLoseUI.IsShown && EventWarningLoseUI.Get<AddMovesPopup>()!.TakesChoices);
        return isAsked ? m_closeTime - lastTime > DoubleClickSeconds : !AskToQuit(isClosing: true);

        // A popup that is animating out has been answered.
        static bool IsAsking(ScreenSlot screen) => screen.IsShown && !screen.Get<Popup>()!.IsClosing;
    }

    public void ShowFailPopup(bool show)
    {
        if (show) QuitPopup.Close();
        LevelFailUI.Show(show);
        if (show && m_failSfx != null) SfxPlayer.Instance.PlaySfx(m_failSfx, 1);
    }

    public void ShowAddMoves(bool show)
    {
        if (show)
        {
            // The player may have asked to quit while the last ball was still rolling.
            QuitPopup.Close();
            EventWarningQuitUI.Close();
        }

        var screen = show ? AddMovesUI.Ensure() : null;
        if (screen != null)
            screen.GetAllBelow<AddMovesPopup>(includeInactive: true).ForEach(popup => popup.PrepareLocalizedVariables());
        AddMovesUI.Show(show);
    }

    /// <summary>Without a life, it first shows what was won: that may bring some.</summary>
    public void ShowAddLives(bool show, bool fromLivesBadge = false)
    {
        if (show && !LifeService.Instance.CanPlay && MenuFlows.HasResult) ShowResultsBeforeLivesAsync(fromLivesBadge).Forget();
        else OpenAddLives(show, fromLivesBadge);
    }

    async Promise ShowResultsBeforeLivesAsync(bool fromLivesBadge)
    {
        // Results open on the menu only.
        if (LevelFailUI.IsShown) LevelFailUI.Get<TryAgainPopup>()!.LeaveForMenu();
        else if (!MainUI.IsActive) ReturnToMainMenu();
        else if (PlayPopup.IsShown) PlayPopup.Get<PlayPopup>()!.Close();
        MenuFlows.EnqueueResults();
        await MenuFlows.WaitAsync();

        // What was shown may have led the player elsewhere.
        if (!MainUI.IsActive || IsAnyBlockingUIShown) return;
        if (!LifeService.Instance.CanPlay) OpenAddLives(true, fromLivesBadge);
        else if (!fromLivesBadge) ShowPlayPopup(true);
    }

    void OpenAddLives(bool show, bool fromLivesBadge)
    {
        if (AddLivesUI.Show(show)) AddLivesUI.Get<AddLivesPopup>()!.IsFromLivesBadge(fromLivesBadge);
    }

    /// <param name="source">From where it is opened, for the reports.</param>
    public void ShowPurchaseBooster(bool show, Booster? booster = null, string? source = null)
    {
        var popup = show && booster != null ? PurchaseBoosterUI.Get<PurchaseBoosterPopup>() : null;
        if (popup != null) popup.SetBooster(booster, source);
        PurchaseBoosterUI.Show(show);
    }

    public ScreenSlot EventWarningOf(EventWarningSurface surface) =>
        surface == EventWarningSurface.Quit ? EventWarningQuitUI : EventWarningLoseUI;

    /// <summary>A warning that is shown already reopens, with the next group of events.</summary>
    public bool TryShowEventWarning(EventWarningSurface surface)
    {
        EventWarningOf(surface).CloseAtOnce();
        return EventWarningOf(surface).Show();
    }

    /// <summary>False while the player watches a video or buys something there, or visits the shop from there.</summary>
    public bool TryReplaceEventWarning(EventWarningSurface surface)
    {
        if (ShopUI.IsShown) return false;
        bool isQuit = surface == EventWarningSurface.Quit;
        if (!isQuit && (!EventWarningLoseUI.Get<AddMovesPopup>()!.TakesChoices || IAPService.Instance.IsPurchaseInFlight)) return false;
        EventWarningOf(surface).Close();
        if (isQuit) QuitPopup.Show();
        else ShowAddMoves(true);
        return true;
    }
}
