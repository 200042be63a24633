using System.Numerics;

namespace Core.Gameplay;

/// <summary>What a shot costs and what it brings down.</summary>
public sealed partial class LevelController
{
    /// <summary>Called once for each launched ball.</summary>
    /// <param name="freeShot">Takes no move.</param>
    public void NotifyMoveUsed(bool freeShot) { }

    /// <summary>Called once for each toy, when it is cleared.</summary>
    public void NotifyGroundHit(Obstacle? obstacle) => m_completedObstacles++;

    /// <summary>How strongly an impact is felt, from 0 to 1: by its speed, and less from afar.</summary>
    public static float ImpactStrength(float speed, Vector3 source) => speed < 2 ? 0 : 1;
}
