namespace Foundation;

/// <summary>Registers an object of its scene under a name.</summary>
public sealed class DependencyBinder : Component
{
    [Authored] DependencyContainerSO m_container = null!;
    [Authored] string m_dependencyName = "";
    [Authored] EngineObject m_dependency = null!;

    public override void OnCreate() => m_container.Container.Bind(m_dependencyName, m_dependency);
}
