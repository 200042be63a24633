namespace Core.Gameplay;

/// <summary>Lowers the physics' precision where the machine can't keep up.</summary>
public sealed class PhysicsPerformanceManager : Component
{
    public static void NotifyLevelStart() { }
}
