namespace Core.Gameplay;

public sealed class Wood : Obstacle
{
    public override ObstacleType Type => ObstacleType.Wood;
}
