using System.Numerics;
using Engine.UI;

namespace Core.Gameplay.UI;

/// <summary>Enables hold-to-peek, and shows its hint, once the popup's entrance is over.</summary>
public sealed partial class AddMovesPopup
{
    /// <summary>Anchored to the bottom of its parent.</summary>
    [Authored] Rect? m_holdHint;

    /// <summary>Their lower edges are where the content ends, without an offer and with the single card.</summary>
    [Authored] Rect? m_holdHintPopupBottom, m_holdHintOfferBottom;

    AddMovesPopupHoldToPeek? m_holdToPeek;
    bool m_inAnimationDone;

    static float? BottomIn(Rect space, Rect? rect) =>
        rect != null ? space.Owner.ToLocal(rect.Owner.ToWorld(new Vector3(rect.Area.Min, 0))).Y : null;

    [Callable]
    void OnAnimationGroupInCompleted()
    {
        (m_inAnimationDone, m_isInAt) = (true, 0);
        TryShowHoldHint();
    }

    void DisarmPeek()
    {
        m_inAnimationDone = false;
        if (m_holdToPeek != null) m_holdToPeek.Enabled = false;
        if (m_holdHint != null) m_holdHint.Owner.SetActive(false);
    }

    void TryShowHoldHint()
    {
        if (!m_inAnimationDone || m_resolved || !IsActiveAndEnabled) return;
        if (m_movesBadgeUpgradeFx != null && m_movesBadgeUpgradeFx.IsFlying) return;
        if (m_holdToPeek != null) m_holdToPeek.Enabled = true;
        if (m_holdHint == null) return;
        CenterHoldHint(m_holdHint);
        m_holdHint.Owner.SetActive(true);
    }

    /// <summary>Midway between the content and the bottom of the screen.</summary>
    void CenterHoldHint(Rect hint)
    {
        var space = hint.Parent;
        if (space == null || ContentBottomIn(space) is not { } bottom) return;
        hint.AnchoredPosition = hint.AnchoredPosition with { Y = (bottom - space.Area.Y) / 2 };
    }

    float? ContentBottomIn(Rect space)
    {
        if (IsEgoShown) return m_egoPages.Min(page => BottomIn(space, page.Get<Rect>())) ?? BottomIn(space, Rect.Of(m_egoRoot));
        if (!IsCardShown) return BottomIn(space, m_holdHintPopupBottom);
        return BottomIn(space, m_holdHintOfferBottom) ?? BottomIn(space, m_levelEndOfferView!.Get<Rect>());
    }
}
