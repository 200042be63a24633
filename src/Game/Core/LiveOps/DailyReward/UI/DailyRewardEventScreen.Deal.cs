using System.Numerics;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.LiveOps.DailyReward.UI;

/// <summary>Dealing the cards from the deck, and turning them over.</summary>
public sealed partial class DailyRewardEventScreen
{
    const float LandingShadowFadeDuration = 0.15f;

    readonly List<TweenHandle> m_cardTweens = [];

    [Authored] EaseSelector m_cardMoveEase = JTEase.InOutQuad;
    [Authored] float m_cardMoveDuration = 0.35f, m_delayBeforeStart = 0.2f, m_delayBetweenCards = 0.1f, m_delayAfterFinish = 0.3f;

    /// <summary>How far a card that has landed sinks below those that still fly.</summary>
    [Authored] int m_landedCardSortingDrop = 3;

    [Authored] string m_selectedCardAnimation = "Daily_Bonus_Card_Turn_Selected";
    [Authored] string m_nonSelectedCardAnimation = "Daily_Bonus_Card_Turn_notSelected";
    [Authored] float m_delayBeforeRevealAnimations = 0.2f, m_delayAfterSelectedReveal = 0.4f, m_delayAfterNonSelectedReveal = 0.5f;
    [Authored] Feedback? m_dealFeedback, m_selectedFeedback, m_turnFeedback;

    static Vector3 PlaceOf(Component anchor, Rect root) => root.Owner.ToLocal(anchor.Owner.Position);

    static void Put(DailyRewardCard card, Rect root, Vector3 place)
    {
        if (card.Owner.Parent != root.Owner) card.Owner.SetParent(root.Owner, keepWorldPlace: false);
        card.Owner.LocalPosition = place;
    }

    /// <summary>The first pick's card is gone from the bonus board.</summary>
    static bool IsOnBoard(int index) => !Feature.IsBonusBoard || index != Feature.SelectedCardIndex;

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
        KillAll(m_cardTweens);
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
        await Track(card.Owner.JTLocalMove(target, m_cardMoveDuration, m_cardMoveEase));
        if (!IsStillShowing(showing)) return;
        card.OffsetSorting(-m_landedCardSortingDrop);
        if (shadowOnLanding && !staysOnDeck) card.FadeInShadow(LandingShadowFadeDuration);
    }

    TweenHandle Track(TweenHandle tween)
    {
        m_cardTweens.Add(tween);
        return tween;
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
}
