namespace Core.Gameplay;

/// <summary>Kinds of toys that can stand in for each other.</summary>
public sealed class ObstacleSwapPool
{
    [Authored] string m_name = "";
    [Authored] readonly List<Obstacle> m_members = [];

    public string Name => m_name;

    public IReadOnlyList<Obstacle> Members => m_members;
}
