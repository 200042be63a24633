namespace Foundation.Rendering;

/// <summary>Frame rate modes, from the lowest power use to the highest.</summary>
public enum FPSMode
{
    Low = 0,
    Medium = 1,
    High = 2,
    UltraHigh = 30,
}
