namespace Foundation.FlexLayouts;

/// <summary>How items are aligned on the cross axis.</summary>
public enum AlignItems
{
    FlexStart = 0,
    FlexEnd = 1,
    Center = 2,

    /// <summary>From one side to the other.</summary>
    Stretch = 3,
}
