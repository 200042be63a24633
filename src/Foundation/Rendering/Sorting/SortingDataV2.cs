namespace Foundation.Rendering;

/// <summary>A place in the drawing order.</summary>
public record struct SortingDataV2
{
    public int LayerIndex;
    public int OrderInLayer;

    /// <summary>Sorting layers are known by their place in the list.</summary>
    public readonly int LayerId => LayerIndex;
}
