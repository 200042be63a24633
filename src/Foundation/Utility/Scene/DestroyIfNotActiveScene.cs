using Engine.Objects;

namespace Foundation;

/// <summary>For what a scene needs only when it is opened on its own, such as a light.</summary>
public sealed class DestroyIfNotActiveScene : Component
{
    [Authored] string m_sceneName = null!;

    public override void OnCreate()
    {
        if (Scenes.Active.Name != m_sceneName) Owner.Destroy();
    }
}
