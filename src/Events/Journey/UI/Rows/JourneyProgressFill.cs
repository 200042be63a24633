using System.Numerics;
using Engine.Drawing;
using Engine.UI;

namespace Core.LiveOps.Journey;

/// <summary>A row's piece of the bar that runs through the ladder. It grows upwards from its bottom edge.</summary>
public sealed class JourneyProgressFill : Component
{
    [Authored] Image m_topFill = null!;
    [Authored] float m_slotTopHeight;
    [Authored] Sprite m_roundEndSprite = null!;
    [Authored] Sprite m_straightEndSprite = null!;

    float m_slotCentreHeight, m_totalSpan;

    public Rect FillRect => m_topFill.Rect;

    public float AuthoredSlotTop => m_slotTopHeight;

    public float SlotTop => m_slotTopHeight > 0 ? m_slotTopHeight : 2 * m_slotCentreHeight;

    /// <summary>The tip of the bar.</summary>
    public Vector3 FillTopWorld
    {
        get
        {
            Span<Vector3> corners = stackalloc Vector3[4];
            FillRect.GetWorldCorners(corners);
            return (corners[1] + corners[2]) / 2;
        }
    }

    /// <summary>
    /// The first half of the slot's fraction reaches its centre, the second its top; the top fraction goes on from there.
    /// </summary>
    public static float ComposeHeight(
        float slotNormalized, float topNormalized, float slotCentreHeight, float slotTop, float totalSpan)
    {
        float halves = 2 * Math.Clamp(slotNormalized, 0, 1);
        float slot = halves <= 1 ? halves * slotCentreHeight : float.Lerp(slotCentreHeight, slotTop, halves - 1);
        return slot + Math.Clamp(topNormalized, 0, 1) * MathF.Max(totalSpan - slotTop, 0);
    }

    public void SetSpans(float slotCentreHeight, float totalSpan)
    {
        m_slotCentreHeight = MathF.Max(slotCentreHeight, 0);
        m_totalSpan = MathF.Max(totalSpan, SlotTop);
    }

    public void SetFill(float slotNormalized, float topNormalized, bool aboveStarted)
    {
        FillRect.Height = ComposeHeight(slotNormalized, topNormalized, m_slotCentreHeight, SlotTop, m_totalSpan);
        m_topFill.Sprite = aboveStarted ? m_straightEndSprite : m_roundEndSprite;
    }
}
