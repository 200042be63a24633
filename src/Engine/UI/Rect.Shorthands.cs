using System.Numerics;
using Engine.Objects;

namespace Engine.UI;

/// <summary>
/// Shorthands for common rectangles in content files. Each sets several values, so write it before any of those.
/// </summary>
public sealed partial class Rect
{
    /// <summary>Fills the parent.</summary>
    [Authored(Shorthand = true)]
    bool Stretch
    {
        set
        {
            if (!value) return;
            (m_anchorMin, m_anchorMax) = (Vector2.Zero, Vector2.One);
            (m_anchoredPosition, m_sizeDelta) = (Vector2.Zero, Vector2.Zero);
            Place();
        }
    }

    /// <summary>Fills the parent but for margins: left, top, right, bottom.</summary>
    [Authored(Shorthand = true)]
    Vector4 Margins
    {
        set
        {
            (m_anchorMin, m_anchorMax) = (Vector2.Zero, Vector2.One);
            SetOffsets(new Vector2(value.X, value.W), new Vector2(-value.Z, -value.Y));
        }
    }

    /// <summary>
    /// A point of the parent to which the same point of the rectangle is anchored: "0.5 1" is the middle of the top.
    /// </summary>
    [Authored(Shorthand = true)]
    Vector2 At
    {
        set
        {
            m_anchorMin = m_anchorMax = m_pivot = value;
            Place();
        }
    }

    /// <summary>A point of the parent to which the pivot is anchored.</summary>
    [Authored(Shorthand = true)]
    Vector2 Anchor
    {
        set
        {
            m_anchorMin = m_anchorMax = value;
            Place();
        }
    }

    [Authored(Shorthand = true)]
    Vector2 Position { set => AnchoredPosition = value; }
}
