using Engine.Loop;

namespace Core.Gameplay;

public static class PhysicsHelpers
{
    static PhysicsHelpers() => FreshStart.Add(static () => LowColliderQuality = false);

    /// <summary>The level in play asks for medium physics quality: computed colliders get fewer faces.</summary>
    public static bool LowColliderQuality { get; set; }
}
