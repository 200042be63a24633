namespace Foundation.Rendering;

/// <summary>A sorting layer and an order within it.</summary>
public record struct SortingDataV2
{
    public int LayerIndex;
    public int OrderInLayer;

    /// <summary>Sorting layers are known by their place in the list.</summary>
    public readonly int LayerId => LayerIndex;
}
