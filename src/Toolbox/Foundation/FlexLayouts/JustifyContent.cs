namespace Foundation.FlexLayouts;

/// <summary>How space that no item grows into is distributed.</summary>
public enum JustifyContent
{
    FlexStart = 0,
    FlexEnd = 1,
    Center = 2,

    /// <summary>Between the items.</summary>
    SpaceBetween = 3,

    /// <summary>On both sides of each item, so that the ends get half as much.</summary>
    SpaceAround = 4,

    /// <summary>The same everywhere.</summary>
    SpaceEvenly = 5,
}
