namespace Core.Gameplay;

public enum MagnetColor
{
    Blue = 0,
    Red = 1,
}
