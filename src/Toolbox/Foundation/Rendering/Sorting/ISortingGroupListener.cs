using Engine.Drawing;

namespace Foundation.Rendering;

/// <summary>Implemented by components that follow the drawing order of the groups at and below their object.</summary>
public interface ISortingGroupListener
{
    void OnSortingLayerOrOrderChanged(SortingGroup group);
}
