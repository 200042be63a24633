namespace Foundation.PlayerLoopCustomization;

/// <summary>The order within one point of the frame, from first to last.</summary>
public enum CustomLoopPriority
{
    Critical = 0,
    VeryHigh = 1,
    High = 2,
    Normal = 3,
    Low = 4,
    VeryLow = 5,
}
