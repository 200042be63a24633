namespace Core.LiveOps.RoadRunner;

/// <summary>The look of a step's chest. The numbers are stored.</summary>
public enum ChestColor
{
    Blue = 0,
    Purple = 1,
    Red = 2,
}
