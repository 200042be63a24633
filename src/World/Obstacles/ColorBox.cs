namespace Core.Gameplay;

public sealed class ColorBox : Obstacle
{
    public override ObstacleType Type => ObstacleType.ColorBox;
}
