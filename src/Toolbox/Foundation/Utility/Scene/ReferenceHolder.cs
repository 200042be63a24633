namespace Foundation;

/// <summary>Holds references to assets, so that they are preloaded with its scene.</summary>
public sealed class ReferenceHolder : Component
{
    [Authored] List<EngineObject> m_references = [];
}
