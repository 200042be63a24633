using System.Numerics;
using Core.Texts;
using Engine.Animation;
using Engine.Drawing;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.LiveOps.DailyReward;

/// <summary>
/// The board of the daily cards: they are dealt from a deck and turned over. After a video, the picked card dissolves, and the rest
/// are shuffled and dealt anew. The screen only presents what the service has decided, and keeps no phase of its own. Each of its
/// sequences remembers the showing that it began in, and stops at its next step once that is over.
/// </summary>
public sealed class DailyRewardEventScreen : LiveOpsPopup<DailyRewardEventService>
{
    const string WatchAdWarningKey = "daily_reward.watch_ad_to_claim";
    const float LandingShadowFadeDuration = 0.15f;
    const int CentreCardIndex = 4;

    /// <summary>Row by row from the top left; a card's place in the list is its index for the service.</summary>
    [Authored] List<DailyRewardCard> m_cards = [];

    [Authored] Rect m_cardRoot = null!, m_bonusCardRoot = null!;
    [Authored] List<Rect> m_cardPositions = [], m_bonusCardPositions = [];

    /// <summary>The board's shadow lies between the two, so that it dims all but the picked card.</summary>
    [Authored] int m_cardSortingOrder = 110, m_selectedCardSortingOrder = 135;

    [Authored] SceneObject m_closeButton = null!, m_continueButton = null!, m_adButton = null!;
    [Authored] float m_bottomButtonsPopDuration = 0.3f, m_bottomButtonsPopFromScale = 0.4f;
    [Authored] EaseSelector m_bottomButtonsPopEase = JTEase.OutBack;
    [Authored] CanvasGroup m_descriptionCanvasGroup = null!, m_shadowCanvasGroup = null!;
    [Authored] float m_descriptionFadeDuration = 0.25f, m_shadowFadeDuration = 0.3f;
    [Authored] EaseSelector m_descriptionFadeEase = JTEase.InOutQuad, m_shadowFadeEase = JTEase.InOutQuad;
    [Authored] EaseSelector m_cardMoveEase = JTEase.InOutQuad;
    [Authored] float m_cardMoveDuration = 0.35f, m_delayBeforeStart = 0.2f, m_delayBetweenCards = 0.1f, m_delayAfterFinish = 0.3f;

    /// <summary>How far a card that has landed sinks below those that still fly.</summary>
    [Authored] int m_landedCardSortingDrop = 3;

    [Authored] string m_selectedCardAnimation = "Daily_Bonus_Card_Turn_Selected";
    [Authored] string m_nonSelectedCardAnimation = "Daily_Bonus_Card_Turn_notSelected";
    [Authored] float m_delayBeforeRevealAnimations = 0.2f, m_delayAfterSelectedReveal = 0.4f, m_delayAfterNonSelectedReveal = 0.5f;
    [Authored] Feedback? m_dealFeedback, m_selectedFeedback, m_turnFeedback;

    /// <summary>The shuffle; its default clip moves cards of its own, which stand in for the real ones.</summary>
    [Authored] ClipPlayer m_deckMix = null!;

    [Authored] float m_removeSelectedStartDelay, m_removeSelectedFadeDelay, m_removeSelectedFadeDuration = 0.4f;
    [Authored] EaseSelector m_removeSelectedFadeEase = JTEase.InOutQuad;
    [Authored] ParticleSystem m_dissolveVfx = null!;
    [Authored] float m_dissolveVfxScale = 1;
    [Authored] float m_gatherDuration = 0.3f, m_gatherDelayBetweenCards;
    [Authored] EaseSelector m_gatherEase = JTEase.InOutQuad;
    [Authored] Feedback? m_dissolveFeedback, m_gatherFeedback, m_shuffleFeedback, m_unlockFeedback;

    /// <summary>The centre, then the edges and then the corners, both clockwise.</summary>
    static readonly int[] s_gatherOrder = [CentreCardIndex, 1, 5, 7, 3, 0, 2, 8, 6];

    readonly TweenSet m_cardTweens = new(), m_buttonPopTweens = new();
    TweenHandle m_descriptionTween, m_shadowTween;
    string? m_boardEventId;
    bool m_adInFlight, m_revealRunning, m_dealRunning, m_closeHandledAck, m_bonusOfferShownThisOpening;
    bool m_adPickAvailable, m_closeAllowedBeforePick;

    public static BoardPhase Phase =>
        !Feature.HasSelection ? BoardPhase.Choosing
        : Feature.HasBonusSelection ? BoardPhase.BonusRevealed
        : Feature.HasBonusPick ? BoardPhase.BonusChoosing
        : Feature.IsFirstRevealDone ? BoardPhase.BonusLocked
        : BoardPhase.Revealed;

    protected override bool StaysWhenSwitchedOff => m_adInFlight;

    static bool IsFaceUp => Phase is BoardPhase.Revealed or BoardPhase.BonusRevealed;

    int BoardCount => Math.Min(m_cards.Count, m_cardPositions.Count);

    bool IsAnimating => m_dealRunning || m_revealRunning;

    bool IsAdOffered => m_adPickAvailable && Feature.CanUnlockBonusPick && m_bonusCardPositions.Count >= BoardCount - 1;

    List<DailyRewardCard> DeckMixCards => field ??= [.. m_deckMix.Owner.GetAllBelow<DailyRewardCard>(includeInactive: true)];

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

    [Callable]
    public void OnAdButtonClicked()
    {
        if (m_adInFlight || m_revealRunning || Feature.BeginPlayAgain() is not { } attemptId) return;
        if (Hub.RequireRewardedAd(DailyRewardEventService.AdPlacement, attemptId)) WatchAdAsync(attemptId, Showing).Forget();
        else Feature.CancelPlayAgain(attemptId);
    }

    public void Close(string closeMethod)
    {
        if (!IsOpen || IsClosing) return;
        m_closeHandledAck = true;
        Feature.NotifyScreenClosed(animationFinished: !IsAnimating, closeMethod, m_bonusOfferShownThisOpening);
        if (Feature.ParkPendingRevealRewards) MenuFlows.Enqueue<DailyRewardEventEndRewardSequence>(isForced: true);
        Close();
    }

    public void RefreshDescription(bool choosing)
    {
        if (!IsAnimating) SetDescription(choosing ? 1 : 0, duration: 0);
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
            Close();
            return;
        }

        Feature.FinishEvent();
        Feature.MarkStartIntroShown();
        RefreshActionButtons();
        if (!m_revealRunning) RefreshCards();
    }

    static Vector3 PlaceOf(Component anchor, Rect root) => root.Owner.ToLocal(anchor.Owner.Position);

    static void Put(DailyRewardCard card, Rect root, Vector3 place)
    {
        if (card.Owner.Parent != root.Owner) card.Owner.SetParent(root.Owner, keepWorldPlace: false);
        card.Owner.LocalPosition = place;
    }

    /// <summary>The first pick's card is gone from the bonus board.</summary>
    static bool IsOnBoard(int index) => !Feature.IsBonusBoard || index != Feature.SelectedCardIndex;

    /// <summary>The last card then stays nearest to the deck, and no other has to fly over it.</summary>
    static void DealNearestLast(List<Rect> anchors, Rect root, Vector3 stackPoint)
    {
        var nearest = anchors.MinBy(anchor => Vector3.DistanceSquared(PlaceOf(anchor, root), stackPoint))!;
        anchors.Remove(nearest);
        anchors.Add(nearest);
    }

    static void SetCardsVisible(List<DailyRewardCard> cards, bool visible)
    {
        foreach (var card in cards) card.SetVisible(visible);
    }

    static void Fade(CanvasGroup group, ref TweenHandle tween, float alpha, float duration, JTEase ease)
    {
        tween.Kill();
        if (duration > 0) tween = group.JTAlpha(alpha, duration, ease);
        else group.Alpha = alpha;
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

    void SetDescription(float alpha, float duration) =>
        Fade(m_descriptionCanvasGroup, ref m_descriptionTween, alpha, duration, m_descriptionFadeEase);

    void SetShadow(float alpha, float duration) =>
        Fade(m_shadowCanvasGroup, ref m_shadowTween, alpha, duration, m_shadowFadeEase);

    void KillTweens()
    {
        m_cardTweens.Kill();
        m_buttonPopTweens.Kill();
        m_descriptionTween.Kill();
        m_shadowTween.Kill();
    }

    void RefreshActionButtons()
    {
        var phase = Phase;
        m_closeButton.SetActive(phase switch
        {
            BoardPhase.Choosing => m_closeAllowedBeforePick || !Feature.CanSelectCard,
            BoardPhase.Revealed => IsAdOffered,
            _ => phase != BoardPhase.BonusRevealed,
        });
        RefreshDescription(choosing: phase is BoardPhase.Choosing or BoardPhase.BonusChoosing);
        if (m_revealRunning) return;
        RefreshBottomButtons();
        foreach (var card in m_cards) card.SetLocked(phase == BoardPhase.BonusLocked);
    }

    void RefreshBottomButtons()
    {
        bool adOffered = Phase is BoardPhase.Revealed or BoardPhase.BonusLocked && IsAdOffered;
        ShowBottomButton(m_continueButton, IsFaceUp);
        ShowBottomButton(m_adButton, adOffered);
        if (!adOffered) return;
        m_bonusOfferShownThisOpening = true;
        Feature.MarkBonusOfferShown();
    }

    void HideBottomButtons()
    {
        m_buttonPopTweens.Kill();
        m_continueButton.SetActive(false);
        m_adButton.SetActive(false);
    }

    /// <summary>One that is shown already doesn't pop in again.</summary>
    void ShowBottomButton(SceneObject button, bool shown)
    {
        if (button.ActiveSelf == shown) return;
        button.SetActive(shown);
        if (!shown) return;
        button.LocalScale = new Vector3(m_bottomButtonsPopFromScale);
        m_buttonPopTweens.Add(button.JTScale(Vector3.One, m_bottomButtonsPopDuration, m_bottomButtonsPopEase));
    }

    /// <summary>However a sequence has ended, the board shows its phase afterwards, with a way out.</summary>
    void EndSequence(int showing)
    {
        if (!IsStillShowing(showing)) return;
        m_dealRunning = m_revealRunning = false;
        OnServiceChanged();
    }

    /// <returns>Whether the sequence is to go on.</returns>
    async Promise<bool> PauseAsync(float seconds, int showing)
    {
        if (seconds > 0) await Promise.Wait(seconds);
        return IsStillShowing(showing);
    }

    List<DailyRewardCard> CardsOnBoard() => [.. m_cards.Take(BoardCount).Where(static (_, index) => IsOnBoard(index))];

    async Promise PlayCardDealAsync(int showing)
    {
        if (Feature.HasSelection)
        {
            PlaceBoard();
            return;
        }

        try { await DealCardsAsync(CardsOnBoard(), m_cardPositions, m_cardRoot, Vector3.Zero, showing, shadowsOnLanding: false); }
        finally { EndSequence(showing); }
    }

    /// <summary>A board that was left after the first pick is shown as it was, without a deal.</summary>
    void PlaceBoard()
    {
        var (anchors, root, picked) = Feature.IsBonusBoard
            ? (m_bonusCardPositions, m_bonusCardRoot, Feature.BonusSelectedCardIndex)
            : (m_cardPositions, m_cardRoot, Feature.SelectedCardIndex);
        if (Feature.IsBonusBoard) HideCard(Feature.SelectedCardIndex);
        foreach (var (card, anchor) in CardsOnBoard().Zip(anchors))
        {
            Put(card, root, PlaceOf(anchor, root));
            if (!IsFaceUp) continue;
            bool isPicked = m_cards.IndexOf(card) == picked;
            card.SampleAnimation(isPicked ? m_selectedCardAnimation : m_nonSelectedCardAnimation, 1);
            if (isPicked) card.SetCanvasSortingOrder(m_selectedCardSortingOrder);
        }
    }

    void HideCard(int index)
    {
        var card = m_cards.ElementAtOrDefault(index);
        if (card == null) return;
        card.Owner.SetActive(false);
        card.ResetAlpha();
    }

    async Promise DealCardsAsync(
        List<DailyRewardCard> cards, List<Rect> anchors, Rect root, Vector3 stackPoint, int showing, bool shadowsOnLanding)
    {
        m_dealRunning = true;
        SetDescription(0, duration: 0);
        m_cardTweens.Kill();
        RefreshCards();
        foreach (var card in cards)
        {
            Put(card, root, stackPoint);
            card.SetShadowVisible(false);
        }

        foreach (var (index, (card, anchor)) in cards.Zip(anchors).Index())
        {
            if (!await PauseAsync(index == 0 ? m_delayBeforeStart : m_delayBetweenCards, showing)) return;

            // All flights take the same time, so the last card to leave is the last to land.
            var flight = FlyCardAsync(card, PlaceOf(anchor, root), showing, shadowsOnLanding);
            if (index == cards.Count - 1) await flight;
            else flight.Forget();
        }

        if (!IsStillShowing(showing)) return;
        foreach (var card in cards) card.RestoreSorting();
        SetDescription(1, m_descriptionFadeDuration);
        await PauseAsync(m_descriptionFadeDuration + m_delayAfterFinish, showing);
    }

    async Promise FlyCardAsync(DailyRewardCard card, Vector3 target, int showing, bool shadowOnLanding)
    {
        bool staysOnDeck = Vector3.DistanceSquared(card.Owner.LocalPosition, target) < 1;
        if (!shadowOnLanding) card.SetShadowVisible(true);
        else if (staysOnDeck) card.FadeInShadow(LandingShadowFadeDuration);
        m_dealFeedback?.Play();
        await m_cardTweens.Add(card.Owner.JTLocalMove(target, m_cardMoveDuration, m_cardMoveEase));
        if (!IsStillShowing(showing)) return;
        card.OffsetSorting(-m_landedCardSortingDrop);
        if (shadowOnLanding && !staysOnDeck) card.FadeInShadow(LandingShadowFadeDuration);
    }

    async Promise PlayRevealAsync(int selectedIndex, int showing)
    {
        try
        {
            SetAllInteractable(false);
            SetDescription(0, m_descriptionFadeDuration);
            if (!await PauseAsync(m_delayBeforeRevealAnimations, showing)) return;

            m_cards[selectedIndex].SetCanvasSortingOrder(m_selectedCardSortingOrder);
            RevealCard(selectedIndex, m_selectedCardAnimation);
            SetShadow(1, m_shadowFadeDuration);
            m_selectedFeedback?.Play();
            if (!await PauseAsync(m_delayAfterSelectedReveal, showing)) return;

            for (int i = 0; i < m_cards.Count; i++)
            {
                if (i != selectedIndex && IsOnBoard(i)) RevealCard(i, m_nonSelectedCardAnimation);
            }

            m_turnFeedback?.Play();
            await PauseAsync(m_delayAfterNonSelectedReveal, showing);
        }
        finally { EndSequence(showing); }
    }

    void RevealCard(int index, string clip)
    {
        var card = m_cards[index];
        if (Feature.GetCardReward(index) is { } reward) card.SetReward(reward);
        card.SetShadowVisible(false);
        card.PlayAnimation(clip);
    }

    async Promise WatchAdAsync(string attemptId, int showing)
    {
        bool fromLocked = Phase == BoardPhase.BonusLocked, rewarded = false, credited = false;
        m_adInFlight = true;
        try
        {
            await Hub.WatchRewardedAdAsync(DailyRewardEventService.AdPlacement, [], Credit, attemptId);
            m_adInFlight = false;
            if (!rewarded) Feature.CancelPlayAgain(attemptId);
            else if (credited && IsStillShowing(showing))
                await (fromLocked ? PlayBonusUnlockAsync(showing) : PlayBonusTransitionAsync(showing));
        }
        finally { EndSequence(showing); }

        void Credit()
        {
            rewarded = true;

            // Set before the credit, whose change event would otherwise redraw the board at once.
            m_revealRunning |= IsStillShowing(showing);
            credited = Feature.CreditPlayAgain(attemptId);
        }
    }

    async Promise PlayBonusUnlockAsync(int showing)
    {
        SetAllInteractable(false);
        HideBottomButtons();
        foreach (var card in m_cards) card.SetLocked(false);
        m_unlockFeedback?.Play();
        SetDescription(1, m_descriptionFadeDuration);
        await PauseAsync(m_descriptionFadeDuration, showing);
    }

    async Promise PlayBonusTransitionAsync(int showing)
    {
        var cards = CardsOnBoard();
        HideBottomButtons();
        SetAllInteractable(false);
        if (!await PauseAsync(m_removeSelectedStartDelay, showing) || !await RemoveFirstPickAsync(showing)) return;

        foreach (var card in cards) card.PlayAnimationReversed(m_nonSelectedCardAnimation);
        m_turnFeedback?.Play();
        if (!await PauseAsync(cards.Max(card => card.GetClipLength(m_nonSelectedCardAnimation)), showing)) return;
        foreach (var card in cards) card.ClearReward();

        var stackPoint = PlaceOf(m_deckMix, m_bonusCardRoot);
        await GatherCardsAsync(cards, m_bonusCardRoot, stackPoint);
        if (!IsStillShowing(showing) || !await PlayDeckMixAsync(cards, showing)) return;

        foreach (var card in cards) card.RestoreSorting();
        List<Rect> anchors = [.. m_bonusCardPositions.Take(cards.Count)];
        DealNearestLast(anchors, m_bonusCardRoot, stackPoint);
        await DealCardsAsync(cards, anchors, m_bonusCardRoot, stackPoint, showing, shadowsOnLanding: true);
    }

    async Promise<bool> RemoveFirstPickAsync(int showing)
    {
        int removed = Feature.SelectedCardIndex;
        var card = m_cards.ElementAtOrDefault(removed);
        if (card != null)
        {
            PlayDissolveVfx(card);
            float duration = MathF.Max(m_removeSelectedFadeDuration, 0.01f);
            _ = m_cardTweens.Add(
                card.CanvasGroup.JTAlpha(0, duration, m_removeSelectedFadeEase).SetDelay(m_removeSelectedFadeDelay));
        }

        SetShadow(0, m_shadowFadeDuration);
        if (!await PauseAsync(m_removeSelectedFadeDelay + m_removeSelectedFadeDuration, showing)) return false;
        m_cardTweens.Kill();
        HideCard(removed);
        return true;
    }

    /// <summary>The effect is scaled so that its emitting box fits the card.</summary>
    void PlayDissolveVfx(DailyRewardCard card)
    {
        var box = m_dissolveVfx.Effect!.Shape.Size;
        float fit = box is { X: > 0, Y: > 0 } ? MathF.Min(card.Frame.Width / box.X, card.Frame.Height / box.Y) : 1;
        m_dissolveVfx.Owner.Position = card.Frame.WorldCenter;
        m_dissolveVfx.Owner.LocalScale = new Vector3(fit * m_dissolveVfxScale);
        m_dissolveVfx.Clear();
        m_dissolveVfx.Play();
        m_dissolveFeedback?.Play();
    }

    /// <summary>The cards pile up in the order of gathering, the last on top. That in the centre is the foot of the pile.</summary>
    Promise GatherCardsAsync(List<DailyRewardCard> cards, Rect root, Vector3 stackPoint)
    {
        int span = cards.Max(static card => card.SortingSpan);
        var inTurn = s_gatherOrder.Select(index => m_cards.ElementAtOrDefault(index)).OfType<DailyRewardCard>().Intersect(cards);
        List<Promise> flights = [];
        foreach (var (turn, card) in inTurn.Union(cards).Index())
        {
            card.SampleAnimation(m_nonSelectedCardAnimation, 0);
            card.RestoreSorting();
            card.OffsetSorting(turn * span);
            bool jumps = m_gatherDuration <= 0 || m_cards.IndexOf(card) == CentreCardIndex;
            Put(card, root, jumps ? stackPoint : PlaceOf(card, root));
            if (jumps) continue;
            var flight = card.Owner.JTLocalMove(stackPoint, m_gatherDuration, m_gatherEase);
            flights.Add(m_cardTweens.Add(flight.SetDelay(m_gatherDelayBetweenCards * flights.Count)).ToPromise());
        }

        m_gatherFeedback?.Play();
        return Promise.WhenAll(flights);
    }

    async Promise<bool> PlayDeckMixAsync(List<DailyRewardCard> cards, int showing)
    {
        if (m_deckMix.Clip == null) return true;
        m_deckMix.Owner.SetActive(true);
        foreach (var card in DeckMixCards)
        {
            card.ClearReward();
            card.SetShadowVisible(false);
            card.SetInteractable(false);
        }

        SetCardsVisible(cards, false);
        m_deckMix.Play();
        m_shuffleFeedback?.Play();
        if (!await PauseAsync(m_deckMix.Clip.Length, showing)) return false;
        m_deckMix.Owner.SetActive(false);
        SetCardsVisible(cards, true);
        return true;
    }

    public enum BoardPhase
    {
        Choosing,
        Revealed,

        /// <summary>The first reward was shown, and the cards that are left wait for a video.</summary>
        BonusLocked,

        BonusChoosing,
        BonusRevealed,
    }
}
