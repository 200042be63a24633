using Core.Texts;
using Engine.UI;

namespace Core.LiveOps.DailyReward.UI;

/// <summary>
/// The board of the daily cards. It only presents what the service has decided, and keeps no phase of its own. Each of its
/// sequences remembers the showing that it began in, and stops at its next step once that is over.
/// </summary>
public sealed partial class DailyRewardEventScreen : LiveOpsPopup<DailyRewardEventService>
{
    const string WatchAdWarningKey = "daily_reward.watch_ad_to_claim";

    /// <summary>Row by row from the top left; a card's place in the list is its index for the service.</summary>
    [Authored] List<DailyRewardCard> m_cards = [];

    [Authored] Rect m_cardRoot = null!, m_bonusCardRoot = null!;
    [Authored] List<Rect> m_cardPositions = [], m_bonusCardPositions = [];

    /// <summary>The board's shadow lies between the two, so that it dims all but the picked card.</summary>
    [Authored] int m_cardSortingOrder = 110, m_selectedCardSortingOrder = 135;

    string? m_boardEventId;
    bool m_revealRunning, m_dealRunning, m_closeHandledAck, m_bonusOfferShownThisOpening;
    bool m_adPickAvailable, m_closeAllowedBeforePick;

    public enum BoardPhase
    {
        Choosing,
        Revealed,

        /// <summary>The first reward was shown, and the cards that are left wait for a video.</summary>
        BonusLocked,

        BonusChoosing,
        BonusRevealed,
    }

    public static BoardPhase Phase =>
        !Feature.HasSelection ? BoardPhase.Choosing
        : Feature.HasBonusSelection ? BoardPhase.BonusRevealed
        : Feature.HasBonusPick ? BoardPhase.BonusChoosing
        : Feature.IsFirstRevealDone ? BoardPhase.BonusLocked
        : BoardPhase.Revealed;

    static bool IsFaceUp => Phase is BoardPhase.Revealed or BoardPhase.BonusRevealed;

    int BoardCount => Math.Min(m_cards.Count, m_cardPositions.Count);

    bool IsAnimating => m_dealRunning || m_revealRunning;

    public override void OnCreate()
    {
        foreach (var card in m_cards) card.Clicked += OnCardClicked;
    }

    [Callable]
    public void OnCloseClicked() => Close("x");

    [Callable]
    public void OnContinueClicked()
    {
        if (!m_adInFlight && !m_revealRunning) Close("continue");
    }

    public void Close(string closeMethod)
    {
        if (!IsOpen || IsClosing) return;
        m_closeHandledAck = true;
        Feature.NotifyScreenClosed(animationFinished: !IsAnimating, closeMethod, m_bonusOfferShownThisOpening);
        if (Feature.ParkPendingRevealRewards) MenuFlows.Enqueue<DailyRewardEventEndRewardSequence>(isForced: true);
        Close();
    }

    protected override void OnOpen()
    {
        m_adInFlight = m_revealRunning = m_dealRunning = m_closeHandledAck = m_bonusOfferShownThisOpening = false;
        (m_boardEventId, m_adPickAvailable, m_closeAllowedBeforePick) =
            (Feature.EventId, Feature.IsAdPickAvailable, Feature.NeedsStartIntro);
        Feature.SetScreenOpen(true);
        ResetBoard();
        base.OnOpen();
        PlayCardDealAsync(Showing).Forget();
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        KillTweens();
        if (!m_closeHandledAck) Feature.NotifyScreenClosed(animationFinished: !IsAnimating, "hidden", m_bonusOfferShownThisOpening);
        Feature.Tick();
        if (!Feature.HasUnseenResults || !Feature.IsFeatureEnabled) return;
        Feature.AcknowledgeResults();
        if (!m_closeHandledAck) Log.Warning("[DailyRewardEventScreen] Unhandled lifecycle event.");
    }

    protected override void Refresh()
    {
        // A reset has replaced the run that lies on the board.
        if (Feature.EventId != m_boardEventId)
        {
            Hide();
            return;
        }

        Feature.FinishEvent();
        Feature.MarkStartIntroShown();
        RefreshActionButtons();
        if (!m_revealRunning) RefreshCards();
    }

    void OnCardClicked(DailyRewardCard card)
    {
        if (Phase == BoardPhase.BonusLocked)
        {
            Hub.ShowWarningText(Loc.Get(WatchAdWarningKey));
            return;
        }

        // Set before the pick, whose change event would otherwise show the rewards at once.
        m_revealRunning = true;
        int index = m_cards.IndexOf(card);
        bool isTaken = false;
        Guard(() => isTaken = Feature.CanSelectBonusCard ? Feature.SelectBonusCard(index) : Feature.SelectCard(index));
        if (isTaken) PlayRevealAsync(index, Showing).Forget();
        else m_revealRunning = false;
    }

    void ResetBoard()
    {
        KillTweens();
        HideBottomButtons();
        m_deckMix.Owner.SetActive(false);
        m_dissolveVfx.Stop(clear: true);
        m_shadowCanvasGroup.Alpha = 0;
        foreach (var card in m_cards)
        {
            card.Owner.SetActive(true);
            card.SetVisible(true);
            card.ResetAlpha();
            card.RestoreSorting();
            card.SetCanvasSortingOrder(m_cardSortingOrder);
            card.ClearReward();
            card.SetLocked(false);
            card.SetInteractable(false);
            card.SampleAnimation(m_nonSelectedCardAnimation, 0);
            card.SetShadowVisible(true);
        }
    }

    void RefreshCards()
    {
        SetShadow(IsFaceUp ? 1 : 0, duration: 0);
        foreach (var (index, card) in m_cards.Index())
        {
            if (Feature.GetCardReward(index) is { } reward) card.SetReward(reward);
            else card.ClearReward();
        }

        bool canPick = !m_dealRunning && (Feature.CanSelectCard || Feature.CanSelectBonusCard);
        SetAllInteractable(canPick || Phase == BoardPhase.BonusLocked);
    }

    void SetAllInteractable(bool interactable)
    {
        foreach (var card in m_cards) card.SetInteractable(interactable);
    }

    /// <summary>However a sequence has ended, the board shows its phase afterwards, with a way out.</summary>
    void EndSequence(int showing)
    {
        if (!IsStillShowing(showing)) return;
        m_dealRunning = m_revealRunning = false;
        RefreshActionButtons();
        RefreshCards();
    }

    /// <returns>Whether the sequence is to go on.</returns>
    async Promise<bool> PauseAsync(float seconds, int showing)
    {
        if (seconds > 0) await Promise.Wait(seconds);
        return IsStillShowing(showing);
    }
}
