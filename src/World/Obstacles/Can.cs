namespace Core.Gameplay;

public sealed class Can : Obstacle
{
    public override ObstacleType Type => ObstacleType.Can;
}
