using Engine.Objects;

namespace Foundation;

/// <summary>Has assets loaded together with the scene that it stands in, before anybody needs them.</summary>
public sealed class ReferenceHolder : Component
{
    [Authored] List<EngineObject> m_references = [];
}
