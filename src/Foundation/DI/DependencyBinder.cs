using Engine.Objects;

namespace Foundation;

/// <summary>Makes an object of its scene known by a name.</summary>
public sealed class DependencyBinder : Component
{
    [Authored] DependencyContainerSO m_container = null!;
    [Authored] string m_dependencyName = "";
    [Authored] EngineObject m_dependency = null!;

    public override void OnCreate() => m_container.Container.Bind(m_dependencyName, m_dependency);
}
