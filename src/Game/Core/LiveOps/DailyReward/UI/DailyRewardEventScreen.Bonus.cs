using System.Numerics;
using Engine.Animation;
using Engine.Drawing;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.LiveOps.DailyReward.UI;

/// <summary>
/// The video, and the transition to the bonus board: the picked card dissolves, the rest are shuffled and dealt anew.
/// </summary>
public sealed partial class DailyRewardEventScreen
{
    const int CentreCardIndex = 4;

    /// <summary>The centre, then the edges and then the corners, both clockwise.</summary>
    static readonly int[] s_gatherOrder = [CentreCardIndex, 1, 5, 7, 3, 0, 2, 8, 6];

    /// <summary>The shuffle; its default clip moves cards of its own, which stand in for the real ones.</summary>
    [Authored] ClipPlayer m_deckMix = null!;

    [Authored] float m_removeSelectedStartDelay, m_removeSelectedFadeDelay, m_removeSelectedFadeDuration = 0.4f;
    [Authored] EaseSelector m_removeSelectedFadeEase = JTEase.InOutQuad;
    [Authored] ParticleSystem m_dissolveVfx = null!;
    [Authored] float m_dissolveVfxScale = 1;
    [Authored] float m_gatherDuration = 0.3f, m_gatherDelayBetweenCards;
    [Authored] EaseSelector m_gatherEase = JTEase.InOutQuad;
    [Authored] Feedback? m_dissolveFeedback, m_gatherFeedback, m_shuffleFeedback, m_unlockFeedback;

    bool m_adInFlight;

    List<DailyRewardCard> DeckMixCards => field ??= [.. m_deckMix.Owner.GetAllBelow<DailyRewardCard>(includeInactive: true)];

    [Callable]
    public void OnAdButtonClicked()
    {
        if (m_adInFlight || m_revealRunning || Feature.BeginPlayAgain() is not { } attemptId) return;
        if (Hub.RequireRewardedAd(DailyRewardEventService.AdPlacement, attemptId)) WatchAdAsync(attemptId, Showing).Forget();
        else Feature.CancelPlayAgain(attemptId);
    }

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
            _ = Track(card.CanvasGroup.JTAlpha(0, MathF.Max(m_removeSelectedFadeDuration, 0.01f), m_removeSelectedFadeEase)
                .SetDelay(m_removeSelectedFadeDelay));
        }

        SetShadow(0, m_shadowFadeDuration);
        if (!await PauseAsync(m_removeSelectedFadeDelay + m_removeSelectedFadeDuration, showing)) return false;
        KillAll(m_cardTweens);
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
            flights.Add(Track(flight.SetDelay(m_gatherDelayBetweenCards * flights.Count)).ToPromise());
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
}
