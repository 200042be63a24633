namespace Foundation.Rendering;

/// <summary>How smoothly the game should run, from the least power to the most.</summary>
public enum FPSMode
{
    Low = 0,
    Medium = 1,
    High = 2,
    UltraHigh = 30,
}
