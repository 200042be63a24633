namespace Core.Gameplay;

public class Pinata : Obstacle
{
    public override ObstacleType Type => ObstacleType.Pinata;
}
