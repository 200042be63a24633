/*
 * Keeps a row of dots in step with the carousel's pages. RebuildIndicators grows a pool of clones
 * to the page count, and UpdateIndicators styles them around the highlighted index, which during a
 * drag can be a neighbour of the current page.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Engine.UI;

namespace Core.UI;

/// <summary>One dot for each page.</summary>
public sealed partial class AutoSlider
{
    [Authored] Rect? m_indicatorContainer;
    [Authored] Image? m_indicatorTemplate;
    [Authored] Sprite? m_activeIndicatorSprite;
    [Authored] Sprite? m_inactiveIndicatorSprite;
    [Authored] bool m_sizeIndicatorsToSprite;
    [Authored] float m_activeIndicatorScale = 1.2f;
    [Authored] Color m_inactiveIndicatorTint = Color.White;
    [Authored] bool m_hideIndicatorsForSinglePage = true;

    readonly List<Image> m_indicators = [];

    void RebuildIndicators()
    {
        if (m_indicatorContainer == null || m_indicatorTemplate == null) return;
        var template = m_indicatorTemplate.Owner;
        // The template serves only as a model and stays hidden; the loop below switches its clones
        // on.
        template.SetActive(false);
        while (m_indicators.Count < PageCount)
        {
            var dot = template.Clone(m_indicatorContainer.Owner);
            dot.Name = template.Name;
            m_indicators.Add(dot.Get<Image>()!);
        }

        // Surplus dots are kept for later: after going from five pages to three, dots 3 and 4 are
        // merely inactive.
        for (int i = 0; i < m_indicators.Count; i++) m_indicators[i].Owner.SetActive(i < PageCount);
        m_indicatorContainer.Owner.SetActive(PageCount > 1 || !m_hideIndicatorsForSinglePage);
    }

    void UpdateIndicators(int highlighted)
    {
        if (m_indicatorTemplate == null) return;
        for (int i = 0; i < m_indicators.Count; i++)
        {
            var dot = m_indicators[i];
            if (dot == null) continue;
            bool isOpen = i == highlighted;
            var sprite = isOpen ? m_activeIndicatorSprite : m_inactiveIndicatorSprite;
            SetIndicatorSprite(dot, sprite != null ? sprite : m_indicatorTemplate.Sprite);
            // The tint multiplies the template's colour, so white leaves it unchanged.
            dot.Color = isOpen ? m_indicatorTemplate.Color : m_indicatorTemplate.Color * m_inactiveIndicatorTint;
            dot.Owner.LocalScale = new Vector3(isOpen ? m_activeIndicatorScale : 1);
        }
    }

    void SetIndicatorSprite(Image dot, Sprite? sprite)
    {
        // An unchanged sprite returns early, so the dot isn't resized at each update of a drag.
        if (dot.Sprite == sprite) return;
        dot.Sprite = sprite;
        if (m_sizeIndicatorsToSprite && sprite != null) dot.SetNativeSize();
    }
}
