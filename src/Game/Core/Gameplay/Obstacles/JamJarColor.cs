namespace Core.Gameplay;

/// <summary>What is in a jar.</summary>
public enum JamJarColor
{
    Blue = 0,
    Pink = 1,
    Yellow = 2,
    Red = 3,
    Orange = 4,
    Purple = 5,
    Green = 6,
}
