using Engine.Physics;

namespace Core.Gameplay;

/// <summary>A toy that the player has to knock off the tables.</summary>
public partial class Obstacle : Entity
{
    bool m_completed;

    public virtual ObstacleType Type => ObstacleType.None;

    /// <summary>The toy has counted as cleared. It never comes back.</summary>
    public bool Completed => m_completed;

    public Rigidbody? Body => Get<Rigidbody>();

    /// <summary>When to look whether the toy is stuck in a table, on the physics clock.</summary>
    public float TableCheckAt { get; set; } = float.MaxValue;

    public bool IsTouchingAnything() => false;

    public void CheckStuckInTable() { }

    /// <summary>The toy left the board; it is cleared and removed.</summary>
    public virtual void FallOff() => Complete();

    protected void Complete()
    {
        if (m_completed) return;
        m_completed = true;
        if (LevelController.Instance != null) LevelController.Instance.NotifyGroundHit(this);
    }
}
