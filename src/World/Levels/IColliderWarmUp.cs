namespace Core.Gameplay;

/// <summary>A component whose colliders are computed: built ahead for the templates, and the clones share the work.</summary>
public interface IColliderWarmUp
{
    void WarmUp();
}
