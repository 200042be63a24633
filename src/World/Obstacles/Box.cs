namespace Core.Gameplay;

public sealed class Box : Obstacle
{
    public override ObstacleType Type => ObstacleType.Box;
}
