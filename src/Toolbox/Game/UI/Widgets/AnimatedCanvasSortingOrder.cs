using Engine.UI;

namespace Core.UI;

/// <summary>Lets a clip move a canvas forwards and backwards in the drawing order.</summary>
public sealed class AnimatedCanvasSortingOrder : Component
{
    /// <summary>Defaults to the canvas on the same object.</summary>
    [Authored] Canvas? m_canvas;

    [Authored] float m_sortingOrder;
    [Authored] bool m_overrideSorting = true;

    public float SortingOrder
    {
        get => m_sortingOrder;
        set
        {
            m_sortingOrder = value;
            Apply();
        }
    }

    public override void OnEnable() => Apply();

    public void Apply()
    {
        if (m_canvas == null) m_canvas = Get<Canvas>();
        if (m_canvas == null) return;
        if (m_overrideSorting) m_canvas.OverrideSorting = true;
        m_canvas.Order = (int)MathF.Round(m_sortingOrder);
    }
}
