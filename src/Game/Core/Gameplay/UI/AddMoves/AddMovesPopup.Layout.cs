using System.Numerics;
using Engine.UI;

namespace Core.Gameplay.UI;

/// <summary>Makes room for the video button or the offer pages, always starting from the authored layout.</summary>
public sealed partial class AddMovesPopup
{
    /// <summary>Grows for the video button; if null, the layout isn't changed.</summary>
    [Authored] Rect? m_popupBackground;

    /// <summary>What moves up with the background's top edge without being its child.</summary>
    [Authored] List<Rect> m_riseWithRewardedContinue = [];

    [Authored] float m_rewardedLayoutRise = 300;

    /// <summary>How far the taller popup moves down as a whole.</summary>
    [Authored] float m_rewardedLayoutDrop = 503.11f;

    /// <summary>Holds what moves by <see cref="m_offerPanelShift"/> while an offer is shown.</summary>
    [Authored] Rect? m_offerShiftPanel;

    [Authored] float m_offerPanelShift;

    readonly Dictionary<Rect, Vector2> m_authoredPositions = [];
    readonly List<Rect> m_offerShiftChildren = [];
    Vector2 m_authoredBackgroundSize;

    static void Lift(Rect rect, float by) => rect.AnchoredPosition += new Vector2(0, by);

    void CaptureLayout()
    {
        if (m_offerShiftPanel != null)
            m_offerShiftChildren.AddRange(m_offerShiftPanel.Owner.Children.ToArray().Select(Rect.Of).OfType<Rect>());
        foreach (var rect in m_offerShiftChildren.Concat(m_riseWithRewardedContinue))
            m_authoredPositions[rect] = rect.AnchoredPosition;
        if (m_popupBackground == null || m_rewardedContinueButton == null) return;

        var button = m_rewardedContinueButton.Get<Rect>()!;
        m_authoredPositions[button] = button.AnchoredPosition;
        m_authoredPositions[m_popupBackground] = m_popupBackground.AnchoredPosition;
        m_authoredBackgroundSize = m_popupBackground.SizeDelta;
    }

    void ApplyLayout()
    {
        foreach (var (rect, position) in m_authoredPositions) rect.AnchoredPosition = position;
        ApplyRewardedContinueLayout(twoButtons: IsRewardedContinueShown);
        if (!IsLevelEndOfferShown) return;
        foreach (var child in m_offerShiftChildren) Lift(child, m_offerPanelShift);
    }

    void ApplyRewardedContinueLayout(bool twoButtons)
    {
        if (m_popupBackground == null || m_rewardedContinueButton == null) return;
        var (rise, drop) = twoButtons ? (m_rewardedLayoutRise, m_rewardedLayoutDrop) : (0, 0);
        m_popupBackground.SizeDelta = m_authoredBackgroundSize + new Vector2(0, rise);
        Lift(m_popupBackground, rise / 2 - drop);
        foreach (var rect in m_riseWithRewardedContinue) Lift(rect, rise - drop);
        Lift(m_rewardedContinueButton.Get<Rect>()!, -drop);
    }
}
