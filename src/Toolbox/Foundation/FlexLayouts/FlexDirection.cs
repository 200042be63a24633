namespace Foundation.FlexLayouts;

public enum FlexDirection
{
    /// <summary>From left to right.</summary>
    Row = 0,

    /// <summary>From top to bottom.</summary>
    Column = 1,
}
