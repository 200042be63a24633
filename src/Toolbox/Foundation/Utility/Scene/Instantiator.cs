namespace Foundation;

/// <summary>Clones a template when it is told to, or when it is created.</summary>
public sealed class Instantiator : Component
{
    [Authored] SceneObject m_prefab = null!;

    /// <summary>Seconds that the clone lives; for ever unless above 0.</summary>
    [Authored] float m_destroyAfter = -1;

    [Authored] bool m_onAwake;

    public override void OnCreate()
    {
        if (m_onAwake) Instantiate();
    }

    [Callable]
    public void Instantiate()
    {
        var clone = m_prefab.Clone();
        if (m_destroyAfter > 0) clone.Destroy(m_destroyAfter);
    }
}
