using Core.Economy;
using Core.Events;
using Core.LiveOps;
using Core.Shop.Data;
using Core.Shop;
using Core.Texts;
using Core.UI;
using Engine.Loop;
using Engine.UI.Widgets;
using Engine.UI;

namespace Core.Gameplay.UI;

/// <summary>
/// Out of balls: the player continues for coins, for a video or with an offer, or declines and loses the level. The screen that
/// warns of events at stake can carry a copy of it.
/// </summary>
public sealed partial class AddMovesPopup : Popup
{
    const string AmountVariable = "n";
    const float LongestEntrance = 1;

    [Authored] Text m_priceText = null!;
    [Authored] LocalizedText m_addMovesPrompt = null!;

    /// <summary>Says how near the win is, when only a few toys are left.</summary>
    [Authored] LocalizedText? m_toysLeftText;

    [Authored] int m_fewToys = 3;
    [Authored] Button m_actionButton = null!;
    [Authored] Button m_exitButton = null!;

    /// <summary>Hidden at once when a purchase with coins closes the popup.</summary>
    [Authored] List<SceneObject> m_purchaseExitHide = [];

    [Authored] GraphicAlphaAnimation? m_purchaseExitFade;

    readonly StagedExit m_purchaseExit = new();

    /// <summary>The offer, fixed at the start of each showing.</summary>
    int m_currentPrice, m_currentAddMoveCount;

    /// <summary>The player's choice is final.</summary>
    bool m_resolved;

    /// <summary>
    /// The end of the entrance, at the latest. The coin button appears where the toys were, so a click before was meant as a shot.
    /// </summary>
    double m_isInAt;

    bool TakesChoices => !m_resolved && !m_rewardedInProgress;

    bool HasEnoughCoins => EconomyService.Instance.CanSpend(GameResourceType.Coin, m_currentPrice);

    public override void OnCreate()
    {
        m_actionButton.Clicked.Add(OnActionButtonClicked);
        m_exitButton.Clicked.Add(ExitPopup);
        if (m_rewardedContinueButton != null) m_rewardedContinueButton.Clicked.Add(OnRewardedContinueClicked);
        if (m_movesBadgeUpgradeFx != null) m_movesBadgeUpgradeFx.Landed += TryShowHoldHint;
        m_holdToPeek = Owner.GetBelow<AddMovesPopupHoldToPeek>(includeInactive: true);
        m_egoSlider = m_egoRoot != null ? m_egoRoot.Get<AutoSlider>() : null;
        CaptureLayout();
    }

    public override void OnDestroy()
    {
        if (m_movesBadgeUpgradeFx != null) m_movesBadgeUpgradeFx.Landed -= TryShowHoldHint;
    }

    /// <summary>Before the popup is shown, so that no text is ever formatted without its number.</summary>
    public void PrepareLocalizedVariables()
    {
        m_addMovesPrompt.SetVariable(AmountVariable, GetAddMoveCount());
        if (m_rewardedRewardText != null) m_rewardedRewardText.SetVariable(AmountVariable, m_rewardedMoveCount);
        if (m_levelEndOfferView != null) m_levelEndOfferView.SetMessageCount(GetAddMoveCount());
    }

    [Callable]
    public void OpenShop()
    {
        if (TakesChoices) ReportClick(PlayOnDecision.ToShop);
        ShowShop();
    }

    protected override void OnOpen()
    {
        m_resolved = false;
        (m_currentPrice, m_currentAddMoveCount) = (GetCurrentPrice(), GetAddMoveCount());
        Log.Message(
            $"[AddMoves] Show: price={m_currentPrice} (playOnsThisAttempt={PlayOnsThisAttempt ?? -1}), "
            + $"moves=+{m_currentAddMoveCount} (failsOnThisLevel={FailsOnThisLevel ?? -1}, "
            + $"band={MoveTierIndex(m_addMoveCounts.Count)})");
        m_priceText.Value = NumberFormat.Grouped(m_currentPrice);
        m_addMovesPrompt.SetVariable(AmountVariable, m_currentAddMoveCount);
        ShowToysLeft();
        DisarmPeek();
        RefreshMovesBadge();
        SetupLevelEndOfferView();
        RefreshRewardedContinue();
        ApplyLayout();
        ReportImpression();
    }

    protected override void OnClosed()
    {
        m_purchaseExit.Restore();
        EndOfferShowing();
    }

    static void ShowShop()
    {
        if (UIController.Instance != null) UIController.Instance.ShowShopUI(true, ShopOpenSource.AddMovesPopup, commit: true);
    }

    static void ResetWarnings() => EventWarningService.Instance.ResetChain();

    [Callable]
    void OnAnimationGroupInStart() => m_isInAt = Time.UnscaledNow + LongestEntrance;

    void ShowToysLeft()
    {
        if (m_toysLeftText == null) return;
        int toys = LevelController.Instance != null ? LevelController.Instance.LevelObstaclesLeft : 0;
        m_toysLeftText.SetVariable(AmountVariable, toys);
        m_toysLeftText.Owner.Parent!.SetActive(toys > 0 && toys <= m_fewToys);
    }

    void OnActionButtonClicked()
    {
        if (!TakesChoices || Time.UnscaledNow < m_isInAt) return;
        ReportClick(PlayOnDecision.ContinueCoins, HasEnoughCoins);
        if (HasEnoughCoins && TryBuyWithCoins()) RunGuarded(ClosePurchasedAsync);
        else ShowShop();
    }

    bool TryBuyWithCoins()
    {
        // The flight starts first: it holds the counter, which would otherwise show the new balls at once.
        FlyBadgeToMoveCounter();
        var transaction =
            EconomyTransaction.For("add_moves", PaymentMethod.Coins).WithSourceId($"step_{PlayOnsThisAttempt ?? 0}");
        Reward[] moves = [new(GameResourceType.Moves, m_currentAddMoveCount)];
        if (!EconomyService.Instance.TryPurchase(GameResourceType.Coin, m_currentPrice, moves, transaction, out _))
        {
            RecallBadge();
            TryShowHoldHint();
            return false;
        }

        Resolve(EgoShowing.CloseContinueCoins);
        Service.EventManager.SendEvent(
            new MovesPurchasedEvent(m_currentAddMoveCount, MovesGrantSource.CoinPlayOn) { PaidCoinAmount = m_currentPrice });
        Log.Message(
            $"[AddMoves] Bought: paid={m_currentPrice}, granted=+{m_currentAddMoveCount}, "
            + $"playOnsThisAttempt now={PlayOnsThisAttempt ?? -1}");
        ResetWarnings();
        return true;
    }

    async Promise ClosePurchasedAsync()
    {
        if (await m_purchaseExit.PlayAsync(m_purchaseExitHide, m_purchaseExitFade)) Hide();
    }

    /// <summary>Declines. Events that the loss would cost show their warning first.</summary>
    void ExitPopup()
    {
        if (!TakesChoices) return;
        Resolve(EgoShowing.CloseReplaced);
        ReportClick(PlayOnDecision.Decline);
        if (EventWarningService.Instance.TryShowNextShowableGroup(EventWarningSurface.Lose))
        {
            if (!EventWarningService.Instance.IsShowingSurface(Owner)) Close();
            return;
        }

        SetOfferCloseReason(EgoShowing.CloseClosed);
        Service.EventManager.SendEvent(new AddMovesFailedEvent());
        Close();
    }

    void Resolve(string closeReason)
    {
        m_resolved = true;
        SetOfferCloseReason(closeReason);
    }
}
