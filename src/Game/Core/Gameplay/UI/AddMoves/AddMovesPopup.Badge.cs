/*
 * Keeps the badge's sprite in step with the current tier and starts its two animations.
 * RefreshMovesBadge sets the new sprite and, if the tier below has a different one, may play the
 * upgrade. FlyBadgeToMoveCounter ends that upgrade and sends the badge off; RecallBadge stops the
 * flight and shows the badge again. Counts and icons are matched by index, so both lists must keep
 * the same order.
 */
using Engine.Animation;
using Engine.Drawing;
using Engine.UI;

namespace Core.Gameplay.UI;

/// <summary>The badge that shows how many balls are on offer.</summary>
public sealed partial class AddMovesPopup
{
    /// <summary>One for each tier.</summary>
    [Authored] List<Sprite> m_addMoveIcons = [];

    [Authored] Image? m_movesIcon;
    [Authored] Animator? m_movesIconAnimator;
    [Authored] AddMovesBadgeUpgradeFX? m_movesBadgeUpgradeFx;

    /// <summary>At every showing, not only at the first of an attempt.</summary>
    [Authored] bool m_alwaysPlayBadgeUpgrade;

    [Authored] bool m_flyBadgeToCounterOnPurchase = true;

    Sprite? CurrentTierSprite => m_addMoveIcons.ElementAtOrDefault(MoveTierIndex(m_addMoveIcons.Count));

    /// <summary>
    /// At the lowest tier the index is -1, which ElementAtOrDefault turns into null, so no upgrade
    /// plays there.
    /// </summary>
    Sprite? PreviousTierSprite => m_addMoveIcons.ElementAtOrDefault(MoveTierIndex(m_addMoveIcons.Count) - 1);

    void RefreshMovesBadge()
    {
        if (m_movesIcon == null) return;
        m_movesIcon.Enabled = true;
        var (from, to) = (PreviousTierSprite, CurrentTierSprite);
        if (to == null) return;
        m_movesIcon.Sprite = to;
        if (from == null || from == to) return;

        // Without a level controller the number of continues is taken as 0, which makes the
        // upgrade due.
        bool isDue = m_alwaysPlayBadgeUpgrade || (PlayOnsThisAttempt ?? 0) == 0;
        if (isDue && m_movesBadgeUpgradeFx != null)
            m_movesBadgeUpgradeFx.Play(m_movesIcon, m_movesIconAnimator, from, to, AddedMovesSprite()).Forget();
        else Log.Message($"[AddMoves] Badge upgrade not played: fx={m_movesBadgeUpgradeFx != null}, firstShowOfAttempt={isDue}");
    }

    /// <summary>The icon of what this tier adds to the one below.</summary>
    Sprite? AddedMovesSprite()
    {
        int tier = MoveTierIndex(m_addMoveCounts.Count);
        if (tier == 0) return null;
        int added = m_addMoveCounts[tier] - m_addMoveCounts[tier - 1];
        // With counts 5, 10, 15 and tier 2, added is 5, found at index 0, so the first icon is
        // used. A difference that is not among the counts gives index -1 and so null.
        var icon = m_addMoveIcons.ElementAtOrDefault(m_addMoveCounts.IndexOf(added));
        if (icon == null)
        {
            Log.Message(
                $"[AddMoves] No +{added} icon for the flying badge — it carries the +{m_addMoveCounts[tier]} icon instead. "
                + $"Add a +{added} entry to Add Move Counts/Icons to fix.");
        }

        return icon;
    }

    void FlyBadgeToMoveCounter()
    {
        // The upgrade uses the same badge image, so it is ended before the flight starts, and also
        // when no flight follows.
        if (m_movesBadgeUpgradeFx != null) m_movesBadgeUpgradeFx.Finish(notify: false);
        var flight = MovesIconFlightFX.Instance;
        if (!m_flyBadgeToCounterOnPurchase || m_movesIcon == null || flight == null) return;
        var icon = CurrentTierSprite != null ? CurrentTierSprite : m_movesIcon.Sprite;
        flight.Play(m_movesIcon, icon, MovesIconFlightSource.AddMoves).Forget();
    }

    /// <summary>Cancels the badge's flight after a refused purchase, so that nothing seems to arrive.</summary>
    void RecallBadge()
    {
        if (MovesIconFlightFX.Instance != null) MovesIconFlightFX.Instance.Stop();
        if (m_movesIcon != null) m_movesIcon.Enabled = true;
    }
}
