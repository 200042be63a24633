namespace Core.Gameplay;

public sealed class Column : Obstacle
{
    public override ObstacleType Type => ObstacleType.Column;
}
