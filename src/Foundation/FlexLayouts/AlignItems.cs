namespace Foundation.FlexLayouts;

/// <summary>Where items stand across the line.</summary>
public enum AlignItems
{
    FlexStart = 0,
    FlexEnd = 1,
    Center = 2,

    /// <summary>From one side to the other.</summary>
    Stretch = 3,
}
