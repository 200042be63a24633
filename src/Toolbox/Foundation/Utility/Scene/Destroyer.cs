namespace Foundation;

/// <summary>Destroys an object some seconds after it is told to, or after it was created.</summary>
public sealed class Destroyer : Component
{
    [Authored] EngineObject m_objectToDestroy = null!;
    [Authored] float m_delay = 1;
    [Authored] bool m_onAwake;

    public override void OnCreate()
    {
        if (m_onAwake) Begin();
    }

    [Callable]
    public void Begin() => m_objectToDestroy.Destroy(m_delay);
}
