namespace Core.Gameplay;

public sealed class Stone : Obstacle
{
    public override ObstacleType Type => ObstacleType.Stone;
}
