using System.Numerics;
using Engine.UI;

namespace Core.Gameplay.UI;

/// <summary>Makes room for the video button or the offer pages, always starting from the authored layout.</summary>
sealed class AddMovesLayout
{
    readonly Dictionary<Rect, Vector2> m_authoredPositions = [];
    readonly Rect? m_background, m_videoButton;
    readonly Vector2 m_authoredBackgroundSize;
    readonly List<Rect> m_riseWithBackground;
    readonly List<Rect> m_shiftedByOffer = [];

    /// <param name="background">Grows for the video button; if null, it doesn't.</param>
    /// <param name="riseWithBackground">What moves up with the background's top edge without being its child.</param>
    /// <param name="offerPanel">Holds what moves while an offer is shown.</param>
    public AddMovesLayout(Rect? background, Rect? videoButton, List<Rect> riseWithBackground, Rect? offerPanel)
    {
        m_riseWithBackground = riseWithBackground;
        if (offerPanel != null) m_shiftedByOffer.AddRange(offerPanel.Owner.Children.ToArray().Select(Rect.Of).OfType<Rect>());
        foreach (var rect in m_shiftedByOffer.Concat(riseWithBackground)) Remember(rect);
        if (background == null || videoButton == null) return;
        (m_background, m_videoButton) = (background, videoButton);
        Remember(videoButton);
        Remember(background);
        m_authoredBackgroundSize = background.SizeDelta;
    }

    public void Reset()
    {
        foreach (var (rect, position) in m_authoredPositions) rect.AnchoredPosition = position;
        if (m_background != null) m_background.SizeDelta = m_authoredBackgroundSize;
    }

    /// <param name="rise">How much taller the popup gets.</param>
    /// <param name="drop">How far it then moves down as a whole.</param>
    public void MakeRoomForVideo(float rise, float drop)
    {
        if (m_background == null) return;
        m_background.SizeDelta += new Vector2(0, rise);
        Lift(m_background, rise / 2 - drop);
        foreach (var rect in m_riseWithBackground) Lift(rect, rise - drop);
        Lift(m_videoButton!, -drop);
    }

    public void MakeRoomForOffer(float shift)
    {
        foreach (var rect in m_shiftedByOffer) Lift(rect, shift);
    }

    static void Lift(Rect rect, float by) => rect.AnchoredPosition += new Vector2(0, by);

    void Remember(Rect rect) => m_authoredPositions[rect] = rect.AnchoredPosition;
}
