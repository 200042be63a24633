namespace Core.Gameplay;

public sealed class Ice : Obstacle
{
    public override ObstacleType Type => ObstacleType.Ice;
}
