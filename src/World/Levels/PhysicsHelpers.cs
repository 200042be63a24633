namespace Core.Gameplay;

public static class PhysicsHelpers
{
    /// <summary>The level in play asks for medium physics quality: computed colliders get fewer faces.</summary>
    public static bool LowColliderQuality { get; set; }
}
