namespace Foundation;

/// <summary>For what a scene needs only when it is opened on its own, such as a light.</summary>
public sealed class DestroyIfNotActiveScene : Component
{
    [Authored] string m_sceneName = "";

    public override void OnCreate()
    {
        if (string.IsNullOrWhiteSpace(m_sceneName))
        {
            Log.Exception(
                new NotSupportedException($"{nameof(DestroyIfNotActiveScene)} of {Owner.Name} needs the name of a scene."),
                this);
        }
        else if (Scenes.Active.Name != m_sceneName) Owner.Destroy();
    }
}
