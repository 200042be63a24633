namespace Engine.UI;

/// <summary>How a partly filled image grows.</summary>
public enum FillDirection
{
    /// <summary>The picture is always whole.</summary>
    None,
    LeftToRight,
    RightToLeft,
    BottomToTop,
    TopToBottom,

    /// <summary>Around the middle, beginning at the top.</summary>
    Clockwise,
    CounterClockwise,
}
