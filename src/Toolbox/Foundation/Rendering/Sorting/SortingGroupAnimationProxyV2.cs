/*
 * Buffers what clips write and passes it on once per frame. The setters only store a value and
 * raise a flag; OnLateUpdate compares the stored pair with the last applied one, writes what
 * differs to the group and then tells the listeners.
 */
using Engine.Drawing;

namespace Foundation.Rendering;

/// <summary>Lets clips animate a sorting group's order, and notifies the listeners on its ancestors.</summary>
public sealed class SortingGroupAnimationProxyV2 : Component
{
    SortingDataV2 m_sorting;
    int m_prevLayerId = int.MinValue;
    int m_prevOrderInLayer = int.MinValue;
    bool m_isAnimated;

    [Authored] public SortingGroup? SortingGroup { get; set; }

    public SortingDataV2 Sorting => m_sorting;

    [Authored]
    public int LayerIndex
    {
        get => m_sorting.LayerIndex;
        set => (m_sorting.LayerIndex, m_isAnimated) = (value, true);
    }

    [Authored]
    public int OrderInLayer
    {
        get => m_sorting.OrderInLayer;
        set => (m_sorting.OrderInLayer, m_isAnimated) = (value, true);
    }

    public override void OnCreate()
    {
        // Values set before this point don't count as animation.
        m_isAnimated = false;
        // Starting from the group's own values means that a clip which writes the same ones causes
        // neither a write nor a notification.
        if (SortingGroup != null) (m_prevLayerId, m_prevOrderInLayer) = (SortingGroup.SortingLayer, SortingGroup.SortingOrder);
    }

    /// <summary>Clips have just written their values. Until one does, the group keeps its own.</summary>
    public override void OnLateUpdate()
    {
        if (!m_isAnimated || SortingGroup == null) return;
        if (m_sorting.LayerId == m_prevLayerId && m_sorting.OrderInLayer == m_prevOrderInLayer) return;
        // Once either setter has run, both stored values apply, even if a clip drives only one.
        // Going from layer 2, order 5 to layer 2, order 7 writes the order alone.
        if (m_sorting.LayerId != m_prevLayerId) SortingGroup.SortingLayer = m_prevLayerId = m_sorting.LayerId;
        if (m_sorting.OrderInLayer != m_prevOrderInLayer) SortingGroup.SortingOrder = m_prevOrderInLayer = m_sorting.OrderInLayer;
        NotifyAncestors(SortingGroup);
    }

    void NotifyAncestors(SortingGroup group)
    {
        // The walk begins at this component's own object, which need not be the group's.
        for (var o = Owner; o != null; o = o.Parent)
        {
            foreach (var component in o.Components)
            {
                if (component is ISortingGroupListener listener) listener.OnSortingLayerOrOrderChanged(group);
            }
        }
    }
}
